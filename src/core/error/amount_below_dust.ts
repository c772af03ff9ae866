/*
 * Reports an amount too small to send, first as an exception and then, through `toFailure`, as a
 * failure with a message for the user. Asset and minimum are handed along unchanged. The message
 * grows with what is known: no minimum, a minimum in coins, or that plus its dollar value.
 */
import { registerErrorClasses } from '#/platform/wire/error_classes';
import type { Asset } from '../assets/asset';
import { AmountFormatter } from '../money/amount_formatter';
import { FiatFormatter } from '../money/fiat_formatter';
import { exactAmountText } from './exact_amount_text';
import { Failure, type LocalizedMessageOptions } from './failures';
import { TransactionException } from './transaction_errors';

export class AmountBelowDustException extends TransactionException {
  constructor(
    message: string,
    readonly asset: Asset,
    readonly minimum: bigint | null = null,
  ) {
    super(message);
  }

  override toFailure(): Failure {
    return new AmountBelowDustFailure(this.message, this.asset, this.minimum);
  }
}

export class AmountBelowDustFailure extends Failure {
  constructor(
    message: string,
    readonly asset: Asset,
    /** The smallest amount that can be sent. */
    readonly minimum: bigint | null = null,
  ) {
    super(message);
  }

  override localizedMessage({ usdPrice = null }: LocalizedMessageOptions = {}): string {
    const { asset, minimum } = this;
    if (minimum === null) {
      return 'This amount is too small to send to this address. Try a larger amount.';
    }
    const sentence = `The smallest amount you can send to this address is ${exactAmountText(minimum, asset)}`;
    // A missing, zero or negative price leaves out the dollar part.
    if (usdPrice === null || usdPrice <= 0) {
      return `${sentence}.`;
    }
    const dollars = wholeCentsAbove(AmountFormatter.toDouble(minimum, asset) * usdPrice);
    return `${sentence} (about ${FiatFormatter.usd(dollars)}).`;
  }
}

/** Floating point puts 0.07 dollars a hair above 7 cents; that must not become 8. */
function wholeCentsAbove(dollars: number): number {
  // Twelve significant digits turn 7.000000000000001 into 7 before rounding up, giving 0.07, while
  // 0.071 still becomes 0.08.
  return Math.ceil(Number((dollars * 100).toPrecision(12))) / 100;
}

registerErrorClasses([AmountBelowDustException]);
