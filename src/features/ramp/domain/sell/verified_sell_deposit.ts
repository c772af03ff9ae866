import { Value } from '#/toolkit/value';
import type { Decimal } from '../decimal';

/** Where the coins of a sale go, as far as it fits all that is known of the sale. */
export class VerifiedSellDeposit extends Value<{
  /** As the wallet takes it. */
  readonly address: string;
  /** In whole coins. */
  readonly amount: Decimal;
  readonly atomicAmount: bigint;
  /** MoonPay's own page has named the same address. If not, the proxy's word is all there is. */
  readonly isAddressCompared: boolean;
}> {}
