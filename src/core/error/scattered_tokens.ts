import { registerErrorClasses } from '#/platform/wire/error_classes';
import type { Asset } from '../assets/asset';
import { exactAmountText } from './exact_amount_text';
import { Failure } from './failures';
import { TransferRejectedException } from './transaction_errors';

/** The wallet has the amount, but in more accounts than one transaction can name. */
export class ScatteredTokensException extends TransferRejectedException {
  constructor(
    message: string,
    readonly asset: Asset,
    /** What one payment can take. */
    readonly most: bigint,
  ) {
    super(message);
  }

  override toFailure(): Failure {
    return new ScatteredTokensFailure(this.message, this.asset, this.most);
  }
}

export class ScatteredTokensFailure extends Failure {
  constructor(
    message: string,
    readonly asset: Asset,
    readonly most: bigint,
  ) {
    super(message);
  }

  override localizedMessage(): string {
    const { asset, most } = this;
    return `Your ${asset.ticker} is spread over many small accounts, so one payment can hold at most ${exactAmountText(most, asset)}. Send that first, then the rest.`;
  }
}

registerErrorClasses([ScatteredTokensException]);
