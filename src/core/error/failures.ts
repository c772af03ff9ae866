import { Value } from '#/toolkit/value';
import type { Asset } from '../assets/asset';
import { nativeAsset } from '../assets/native_asset';
import { CoinType } from '../coins/coin_type';

/**
 * What repositories and use cases answer in place of a value. `message` says what went wrong in detail; people read
 * the sentence of the kind, see `localizedMessage`. Features add kinds of their own.
 */
export abstract class Failure extends Value<{ message: string }> {
  constructor(message: string) {
    super({ message });
  }
}

export class ServerFailure extends Failure {
  constructor(
    message: string,
    /** The HTTP status of the answer. */
    readonly statusCode: number | null = null,
  ) {
    super(message);
  }
}

export class NetworkFailure extends Failure {}

export class CacheFailure extends Failure {}

export class AuthFailure extends Failure {
  constructor(
    message: string,
    /** Milliseconds until the next try; 0 when there is no wait. */
    readonly retryAfter = 0,
  ) {
    super(message);
  }
}

export class ValidationFailure extends Failure {
  constructor(
    message: string,
    /** The input that is wrong, such as "amount" or "address". */
    readonly field: string | null = null,
  ) {
    super(message);
  }
}

export class WalletFailure extends Failure {}

/** The right PIN opened a profile that has no wallet. Screens treat it as an unlock. */
export class NoWalletToOpenFailure extends Failure {
  constructor() {
    super('No wallet selected.');
  }
}

export class UnexpectedFailure extends Failure {}

export class TransactionFailure extends Failure {}

/** The transfer may have gone out: never offer to just try again. */
export class BroadcastUncertainFailure extends Failure {}

export class InsufficientFundsFailure extends Failure {}

export class PendingTransactionFailure extends Failure {}

export class TransferRejectedFailure extends Failure {}

/** Why a token can't be sent to an address, or not at all. */
export type SendBlockReason =
  | 'tokenAccount'
  | 'otherTokenAccount'
  | 'mintAddress'
  | 'nonTransferable'
  | 'transferHook'
  | 'confidentialOnly'
  | 'accountOwnerChanged'
  | 'frozen';

export class SendBlockedFailure extends Failure {
  constructor(
    message: string,
    readonly reason: SendBlockReason,
  ) {
    super(message);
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
}

export class PreHf4OutputsFailure extends Failure {}

export class AmountBelowDustFailure extends Failure {
  constructor(
    message: string,
    readonly asset: Asset,
    /** The smallest amount that can be sent. */
    readonly minimum: bigint | null = null,
  ) {
    super(message);
  }
}

/** Whose account would fall below the least balance that Solana demands. */
export type RentMinimumSide = 'sender' | 'recipient';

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
}

export type StakeRefusal =
  'belowMinimum' | 'keepForFees' | 'validatorNotVoting' | 'rewardsPaying' | 'locked' | 'notNow';

export class StakeRefusedFailure extends Failure {
  constructor(
    message: string,
    readonly refusal: StakeRefusal,
    readonly asset: Asset | null = null,
    readonly amount: bigint | null = null,
  ) {
    super(message);
  }
}

/** Something that a send needs first could not be had. */
export class PrerequisiteFailure extends Failure {}

export class RestoreDiscoveryFailure extends Failure {}
