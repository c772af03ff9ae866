import { registerErrorClasses } from '#/platform/wire/error_classes';
import type { Asset } from '../assets/asset';
import { exactAmountText } from './exact_amount_text';
import { Failure } from './failures';
import { TransactionException } from './transaction_errors';

/** Too little of the chain's own coin for the network fee. */
export class NativeFeeShortfallException extends TransactionException {
  constructor(
    message: string,
    readonly asset: Asset,
    readonly missing: bigint | null = null,
  ) {
    super(message);
  }

  override toFailure(): Failure {
    return new NativeFeeShortfallFailure(this.message, this.asset, this.missing);
  }
}

export class NativeFeeShortfallFailure extends Failure {
  constructor(
    message: string,
    /** The coin that the fee is paid in. */
    readonly asset: Asset,
    /** How much of it is needed. */
    readonly missing: bigint | null = null,
  ) {
    super(message);
  }

  override localizedMessage(): string {
    const sentence = `Not enough ${this.asset.ticker} to cover the network fee.`;
    return this.missing === null
      ? sentence
      : `${sentence} You need ${exactAmountText(this.missing, this.asset)}.`;
  }
}

registerErrorClasses([NativeFeeShortfallException]);
