import type { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import { Value } from '#/toolkit/value';

interface OrderIdentity {
  /** The provider's id. */
  readonly provider: string;
  readonly id: string;
  readonly status: SwapOrderStatus;
}

/** Texts that the service doesn't name are empty. */
interface OrderDetails {
  readonly depositAddress: string;
  /** The memo without which a deposit is lost. */
  readonly depositExtraId: string;
  /** What is to be deposited. */
  readonly amount: bigint | null;
  /** What is paid out. */
  readonly amountTo: bigint | null;
  readonly payoutAddress: string;
  readonly depositHash: string;
  /** The deposit has failed on its chain, so the provider never got it. */
  readonly hasFailedOnChain: boolean;
  readonly payoutHash: string;
  /** A page that shows the order or its payout. */
  readonly explorerUrl: string;
  /** The dollar bridge: the key of the asset that it has really paid out. */
  readonly settledAssetKey: string | null;
  /** The dollar bridge: until when an exact price holds, in milliseconds since the epoch. */
  readonly expiresAt: number | null;
}

export class ProviderOrder extends Value<OrderIdentity & OrderDetails> {
  constructor(fields: OrderIdentity & Partial<OrderDetails>) {
    super({
      depositAddress: '',
      depositExtraId: '',
      amount: null,
      amountTo: null,
      payoutAddress: '',
      depositHash: '',
      hasFailedOnChain: false,
      payoutHash: '',
      explorerUrl: '',
      settledAssetKey: null,
      expiresAt: null,
      ...fields,
    });
  }
}
