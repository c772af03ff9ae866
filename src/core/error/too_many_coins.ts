import { registerErrorClasses } from '#/platform/wire/error_classes';
import type { Asset } from '../assets/asset';
import { exactAmountText } from './exact_amount_text';
import type { Failure } from './failures';
import { TransactionException, TransactionFailure } from './transaction_errors';

/** The balance lies in more coins than one transaction can spend. */
export class TooManyCoinsException extends TransactionException {
  constructor(
    message: string,
    readonly asset: Asset,
    readonly most: bigint,
  ) {
    super(message);
  }

  override toFailure(): Failure {
    return new TooManyCoinsFailure(this.message, this.asset, this.most);
  }
}

export class TooManyCoinsFailure extends TransactionFailure {
  constructor(
    message: string,
    readonly asset: Asset,
    /** What can be sent at once. */
    readonly most: bigint,
  ) {
    super(message);
  }

  override localizedMessage(): string {
    return `Your balance came in too many small payments to send this much at once. You can send up to ${exactAmountText(this.most, this.asset)} now, and the rest after that.`;
  }
}

registerErrorClasses([TooManyCoinsException]);
