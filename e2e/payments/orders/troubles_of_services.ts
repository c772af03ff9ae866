/*
 * Lists what can go wrong with the swap services, each as a name and a strike that changes the
 * shared `SwapServer`. A change lasts until something overwrites it: "services are well" takes
 * back lies and faults, but neither fates nor prices.
 */
import type { SwapAsset } from '#/core/swaps/swap_asset';
import type { SwapFate } from '../../../practice/swaps/swap_faults';
import type { SwapServer } from '../../../practice/swaps/swap_server';
import type { Trouble } from '../payment_world';

/**
 * Three of the eight are null, so three draws in eight let orders go well.
 */
const fates: readonly (SwapFate | null)[] = [
  null,
  null,
  null,
  'expires',
  'refunds',
  'paysShort',
  'sticks',
  'asksMore',
];

const faults = [{ losesAnswer: true }, { status: 503 }];

/** What goes wrong with those who take the orders. `asset` is the one whose price moves. */
export function troublesOfServices(
  swaps: SwapServer,
  { ticker }: SwapAsset,
  requests: readonly string[],
): readonly Trouble[] {
  return [
    [
      'orders from now on',
      (random) => {
        swaps.fate = fates[random(fates.length)] ?? null;
        return swaps.fate ?? 'are done';
      },
    ],
    [
      'a price moves',
      (random) => {
        // The factor lies between 0.90 and 1.10 and builds on the last price: 2 with a draw of 5
        // becomes 1.90.
        const price = (swaps.prices.dollars.get(ticker) ?? 1) * (0.9 + random(21) / 100);
        swaps.prices.dollars.set(ticker, price);
        return price;
      },
    ],
    [
      'services',
      (random) => {
        const name = requests[random(requests.length)] ?? '';
        const fault = faults[random(faults.length)] ?? {};
        // Replaces the whole record, so one request at a time has a fault.
        swaps.faults = { [name]: fault };
        return `${name} ${JSON.stringify(fault)}`;
      },
    ],
    [
      'services forget how far they were',
      () => {
        swaps.lie = 'back';
      },
    ],
    [
      'services are well',
      () => {
        swaps.lie = null;
        swaps.faults = {};
      },
    ],
  ];
}
