import { registerErrorClasses } from '#/platform/wire/error_classes';
import type { Asset } from '../assets/asset';
import { nativeAsset } from '../assets/native_asset';
import { CoinType } from '../coins/coin_type';
import {
  AmountBelowDustFailure,
  AuthFailure,
  BroadcastUncertainFailure,
  type Failure,
  InsufficientFundsFailure,
  NativeFeeShortfallFailure,
  NetworkFailure,
  PendingTransactionFailure,
  PreHf4OutputsFailure,
  RentMinimumFailure,
  type RentMinimumSide,
  RestoreDiscoveryFailure,
  SendBlockedFailure,
  type SendBlockReason,
  ServerFailure,
  type StakeRefusal,
  StakeRefusedFailure,
  TransferRejectedFailure,
  ValidationFailure,
} from './failures';

/** What wallets, clients and data sources throw. Repositories answer a `Failure` for it, see `failureOf`. */
export abstract class AppException extends Error {
  override readonly name: string = this.constructor.name;

  /** Its twin, with all its fields. Null: it has none and counts as the caller's general kind of failure. */
  toFailure(): Failure | null {
    return null;
  }
}

/** A transaction could not be built, signed or sent. */
export class TransactionException extends AppException {}

/** The balance does not cover the amount and its fee. */
export class InsufficientFundsException extends TransactionException {
  override toFailure(): Failure {
    return new InsufficientFundsFailure(this.message);
  }
}

/** An earlier transaction has to confirm first. */
export class PendingTransactionException extends TransactionException {
  override toFailure(): Failure {
    return new PendingTransactionFailure(this.message);
  }
}

/** The network or a contract refused the transfer. */
export class TransferRejectedException extends TransactionException {
  override toFailure(): Failure {
    return new TransferRejectedFailure(this.message);
  }
}

/** A token transfer that was refused before it was signed. */
export class SendBlockedException extends TransferRejectedException {
  constructor(
    message: string,
    readonly reason: SendBlockReason,
  ) {
    super(message);
  }

  override toFailure(): Failure {
    return new SendBlockedFailure(this.message, this.reason);
  }
}

/** The transaction left, but nobody said whether it arrived. */
export class BroadcastUncertainException extends TransactionException {
  /** Whether an error text tells of an answer that didn't come in time. */
  static looksLikeTimeout(message: string): boolean {
    return /deadline|timed out|timeout/i.test(message);
  }

  override toFailure(): Failure {
    return new BroadcastUncertainFailure(this.message);
  }
}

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

export class StakeRefusedException extends TransactionException {
  constructor(
    message: string,
    readonly refusal: StakeRefusal,
    readonly amount: bigint | null = null,
  ) {
    super(message);
  }

  /** `asset` is what is staked: the exception doesn't know it, and without it no amount can be shown. */
  override toFailure(asset: Asset | null = null): Failure {
    return new StakeRefusedFailure(this.message, this.refusal, asset, this.amount);
  }
}

/** Zano outputs from before the network's fourth hard fork, which can't be spent yet. */
export class PreHf4OutputsException extends TransactionException {
  override toFailure(): Failure {
    return new PreHf4OutputsFailure(this.message);
  }
}

export class ContractRevertException extends TransactionException {
  constructor(
    message: string,
    /** The node's error data. */
    readonly revertData: string | null = null,
  ) {
    super(message);
  }
}

/** A wallet engine or its adapter failed. */
export class WalletException extends AppException {}

/** The wallet is not open, or is closing. */
export class WalletClosedException extends WalletException {}

/** The engine still works on something else: the wallet before, a scan, a backup check. Try again later. */
export class EngineBusyException extends WalletException {}

/** The engine did not answer in time. */
export class EngineUnresponsiveException extends WalletException {}

/** It only works once the wallet is synced. */
export class WalletSyncingException extends WalletException {}

/** The server did not answer while a restore looked for the wallet's addresses. */
export class RestoreDiscoveryException extends WalletException {
  override toFailure(): Failure {
    return new RestoreDiscoveryFailure(this.message);
  }
}

/** Beyond repair on this device: the wallet has to be restored from its phrase. */
export class MoneroWalletFilesDamagedException extends WalletException {}

export class ValidationException extends AppException {
  constructor(
    message: string,
    readonly field: string | null = null,
  ) {
    super(message);
  }

  override toFailure(): Failure {
    return new ValidationFailure(this.message, this.field);
  }
}

/** A PIN or biometric check failed. The message is a sentence for the user. */
export class AuthException extends AppException {
  override toFailure(): Failure {
    return new AuthFailure(this.message);
  }
}

export class PinRetryLaterException extends AuthException {
  constructor(
    /** Milliseconds until PINs are checked again. */
    readonly wait: number,
  ) {
    super(`PIN checks are paused for ${Math.trunc(wait)} ms.`);
  }

  override toFailure(): Failure {
    return new AuthFailure(this.message, this.wait);
  }
}

/** The database or a file failed. */
export class CacheException extends AppException {}

export class SecureStorageUnavailableException extends CacheException {}

/** A service could not be reached, or was too slow. */
export class NetworkException extends AppException {
  override toFailure(): Failure {
    return new NetworkFailure(this.message);
  }
}

/** The error answer of a JSON-RPC server or engine. */
export class RpcException extends AppException {}

export class ServerException extends AppException {
  constructor(
    message: string,
    readonly statusCode: number | null = null,
  ) {
    super(message);
  }

  override toFailure(): Failure {
    return new ServerFailure(this.message, this.statusCode);
  }
}

registerErrorClasses([
  TransactionException,
  InsufficientFundsException,
  PendingTransactionException,
  TransferRejectedException,
  SendBlockedException,
  BroadcastUncertainException,
  NativeFeeShortfallException,
  AmountBelowDustException,
  RentMinimumException,
  StakeRefusedException,
  PreHf4OutputsException,
  ContractRevertException,
  WalletException,
  WalletClosedException,
  EngineBusyException,
  EngineUnresponsiveException,
  WalletSyncingException,
  RestoreDiscoveryException,
  MoneroWalletFilesDamagedException,
  ValidationException,
  AuthException,
  PinRetryLaterException,
  CacheException,
  SecureStorageUnavailableException,
  NetworkException,
  RpcException,
  ServerException,
]);
