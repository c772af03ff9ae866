/*
 * Stops a deposit and carries both amounts, so that the new one can be offered for consent.
 */
import type { Asset } from '#/core/assets/asset';
import { WordedFailure } from '#/core/error/failures';

export class SwapDepositAmountChangedFailure extends WordedFailure {
  constructor(
    readonly asset: Asset,
    readonly reviewedAmount: bigint,
    readonly orderAmount: bigint,
  ) {
    super('The swap order asks for another amount than the one that was reviewed, so nothing was sent.');
  }

  /** The user may pay the new amount instead. */
  get canBeAgreedTo(): boolean {
    // An order for zero leaves nothing to pay, so nothing to agree to.
    return this.orderAmount > 0n;
  }
}
