import { registerErrorClasses } from '#/platform/wire/error_classes';
import {
  AuthFailure,
  type Failure,
  NetworkFailure,
  PinRetryLaterFailure,
  ServerFailure,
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

/** The words are not a phrase of this chain: one is misspelt, missing or in the wrong place. */
export class InvalidPhraseException extends WalletException {}

/** Beyond repair on this device: the wallet has to be restored from its phrase. */
export class MoneroWalletFilesDamagedException extends WalletException {}

/** The file with the wallet's phrase is gone, and no try brings it back. */
export class WalletFilesMissingException extends WalletException {}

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
    /** What is wrong with the device, when that is why: a sentence for the user. */
    readonly deviceTrouble: string | null = null,
  ) {
    super(deviceTrouble ?? `PIN checks are paused for ${Math.trunc(wait)} ms.`);
  }

  override toFailure(): Failure {
    return new PinRetryLaterFailure(this.message, this.wait, this.deviceTrouble);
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
  WalletException,
  WalletClosedException,
  EngineBusyException,
  EngineUnresponsiveException,
  WalletSyncingException,
  InvalidPhraseException,
  MoneroWalletFilesDamagedException,
  WalletFilesMissingException,
  ValidationException,
  AuthException,
  PinRetryLaterException,
  CacheException,
  SecureStorageUnavailableException,
  NetworkException,
  RpcException,
  ServerException,
]);
