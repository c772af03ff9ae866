import {
  AuthException,
  EngineBusyException,
  MoneroWalletFilesDamagedException,
} from '#/core/error/exceptions';
import { type Failure, WalletFailure } from '#/core/error/failures';
import { AppLogger } from '#/core/utils/logger';

/** Ends an unlock. What the failure says is meant for the user. */
export class UnlockRefused extends Error {
  override readonly name = 'UnlockRefused';

  constructor(readonly failure: Failure) {
    super(failure.message);
  }
}

/** What the user is told about the error that ended an unlock. */
export function unlockFailureOf(error: unknown): Failure {
  if (error instanceof UnlockRefused) {
    return error.failure;
  }
  if (error instanceof AuthException) {
    return error.toFailure();
  }
  AppLogger.e('Unlock: the wallet did not open', error);
  if (error instanceof EngineBusyException) {
    return new WalletFailure(
      'The previous wallet is still finishing its scan. Please try again in a moment.',
    );
  }
  if (error instanceof MoneroWalletFilesDamagedException) {
    return new WalletFailure(
      "This wallet's files on this device are damaged and could not be repaired. Your funds are safe on the blockchain: restore the wallet from its recovery phrase via Manage wallets.",
    );
  }
  return new WalletFailure(`Failed to unlock wallet: ${error}`);
}
