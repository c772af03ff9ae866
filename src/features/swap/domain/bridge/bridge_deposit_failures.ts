import { Failure } from '#/core/error/failures';
import { BroadcastUncertainFailure } from '#/core/error/transaction_errors';
import type { DepositValues } from './bridge_deposit';

/** Never offer to pay again: the order's status tells what became of it. */
export class BridgeDepositUncertainFailure extends BroadcastUncertainFailure {
  constructor(
    message: string,
    readonly orderId: string,
    /** The deposit's transaction. Null: the wallet doesn't know it. */
    readonly txId: string | null,
  ) {
    super(message);
  }
}

/** Nothing was deposited. The user may accept `bridgeValue` and confirm again. */
export class BridgeDepositBelowMarketFailure extends Failure {
  readonly bridgeValue: bigint;
  readonly marketValue: bigint;

  constructor(
    message: string,
    readonly depositAmount: bigint,
    { bridgeValue, marketValue }: DepositValues,
  ) {
    super(message);
    this.bridgeValue = bridgeValue;
    this.marketValue = marketValue;
  }

  /** How much less than at the market, in whole percent. */
  get gapPercent(): number {
    const gap = Number(this.marketValue - this.bridgeValue) * 100;
    return this.marketValue > 0n ? Math.round(gap / Number(this.marketValue)) : 0;
  }
}
