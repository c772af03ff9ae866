/*
 * Carries a refusal over Solana's least balance from the code that throws it to the sentence for
 * the user. The exception hands message, side and lamports to its failure unchanged, and the
 * failure words them. Neither takes an asset, since both look up Solana's native coin.
 */
import { registerErrorClasses } from '#/platform/wire/error_classes';
import type { Asset } from '../assets/asset';
import { nativeAsset } from '../assets/native_asset';
import { CoinType } from '../coins/coin_type';
import { exactAmountText } from './exact_amount_text';
import { Failure } from './failures';
import { TransactionException } from './transaction_errors';

/** Whose account would fall below the least balance that Solana demands. */
export type RentMinimumSide = 'sender' | 'recipient';

/** A Solana account would fall below its least balance. */
export class RentMinimumException extends TransactionException {
  constructor(
    message: string,
    readonly side: RentMinimumSide,
    /** Lamports. */
    readonly amount: bigint,
  ) {
    super(message);
  }

  get asset(): Asset {
    return nativeAsset(CoinType.solana);
  }

  override toFailure(): Failure {
    return new RentMinimumFailure(this.message, this.side, this.amount);
  }
}

export class RentMinimumFailure extends Failure {
  constructor(
    message: string,
    readonly side: RentMinimumSide,
    /** Lamports. */
    readonly amount: bigint,
  ) {
    super(message);
  }

  get asset(): Asset {
    return nativeAsset(CoinType.solana);
  }

  override localizedMessage(): string {
    const amount = exactAmountText(this.amount, this.asset);
    // The amount is a lower limit for the payment in one case and for what stays behind in the
    // other. With 890_880n it reads "0.00089088 SOL".
    return this.side === 'recipient'
      ? `This address holds no SOL yet, so the first payment to it must be at least ${amount}.`
      : `Solana wallets must keep at least ${amount}, or nothing at all. Send a little less, or tap Max to send everything.`;
  }
}

// Runs on import. The registry finds the class by its name, which lets the exception keep its
// class between processes.
registerErrorClasses([RentMinimumException]);
