import type { Asset } from '#/core/assets/asset';

export interface RequestedPayment {
  readonly address: string;
  /** Decimal text in whole units of the asset. One that isn't above zero asks for no certain amount. */
  readonly amount: string;
  readonly asset: Asset;
  /** For the payer; only Zcash carries it. */
  readonly memo: string;
}
