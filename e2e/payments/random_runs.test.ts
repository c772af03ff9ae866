import { inject, test, vi } from 'vitest';
import { orderKinds } from './orders/order_kind';
import { playRun } from './play_run';
import { paymentWorlds, slowPaymentWorlds } from './worlds';

declare module 'vitest' {
  interface ProvidedContext {
    /** From `npm run payments`: one of several shares of so many runs. */
    paymentRuns?: {
      readonly runs: number;
      /** A chain, or a kind of order. Empty: all. */
      readonly what: string;
      readonly firstSeed: number;
      readonly share: number;
      readonly shares: number;
    };
  }
}

vi.mock('#/toolkit/timers', async (original) => {
  const timers = await original<typeof import('#/toolkit/timers')>();
  return { ...timers, delay: (delayMs: number) => timers.delay(delayMs / 20) };
});

const chains = Object.keys(paymentWorlds);
const command = inject('paymentRuns');
// Without the command one run for each chain, so that they all stay playable. `order_runs` has the others.
const { firstSeed, runs, share, shares, what } = command ?? {
  runs: chains.length,
  what: '',
  firstSeed: 1,
  share: 0,
  shares: 1,
};
const all = command ? [...chains, ...orderKinds] : chains;
const names = what ? [what] : all;
const played = Array.from({ length: runs }, (_, place) => ({
  name: names[place % names.length] ?? '',
  seed: firstSeed + Math.floor(place / names.length),
})).filter((_, place) => Math.floor((place * shares) / runs) === share);

for (const { name, seed } of played) {
  test(`${name} ${seed}`, async () => {
    const kind = orderKinds.find((known) => known === name);
    if (kind) {
      await (await import('./orders/play_orders')).playOrders(kind, seed);
      return;
    }
    const startWorld = { ...paymentWorlds, ...slowPaymentWorlds }[name];
    if (!startWorld) {
      throw new Error(`There is no "${name}" among ${all.join(', ')}`);
    }
    await playRun(seed, startWorld);
  });
}
