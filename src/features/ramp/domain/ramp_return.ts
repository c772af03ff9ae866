import { Value } from '#/toolkit/value';
import { rampStringFrom, rampTagFrom } from './ramp_json';

/** What MoonPay's page said when it came back. Null: it didn't say. */
export class RampReturn extends Value<{
  /** MoonPay's id of the order. */
  readonly transactionId: string | null;
  readonly transactionStatus: string | null;
  readonly baseCurrencyCode: string | null;
  readonly baseCurrencyAmount: string | null;
  readonly depositWalletAddress: string | null;
  readonly depositWalletAddressTag: string | null;
}> {
  /** Reads the address to which the page went. */
  static fromUri(address: URL): RampReturn {
    // The proxy has chosen the address to which MoonPay adds. Where they contradict each other, nothing fits the sale.
    const all = (name: string) => [...new Set(address.searchParams.getAll(name))].join(' ');
    const said = (name: string) => rampStringFrom(all(name));
    return new RampReturn({
      transactionId: said('transactionId'),
      transactionStatus: said('transactionStatus'),
      baseCurrencyCode: said('baseCurrencyCode')?.toLowerCase() ?? null,
      baseCurrencyAmount: said('baseCurrencyAmount'),
      depositWalletAddress: said('depositWalletAddress'),
      depositWalletAddressTag: rampTagFrom(all('depositWalletAddressTag')),
    });
  }

  /** Whether the page has gone to the return address, whatever it says there. */
  static isReturn(address: URL, returnUrl: URL): boolean {
    return address.origin === returnUrl.origin && pathOf(address) === pathOf(returnUrl);
  }
}

function pathOf({ pathname }: URL): string {
  return pathname.replace(/\/$/, '');
}
