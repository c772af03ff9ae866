/*
 * Turns whatever ended an unlock into a failure with words for the user. UnlockRefused carries a
 * ready failure through a throw, and unlockFailureOf takes it out again; other errors are told
 * apart by their type.
 */
import { AuthException, EngineBusyException } from '#/core/error/exceptions';
import type { Failure } from '#/core/error/failures';
import { AppLockedError } from '#/core/lifecycle/open/open_wallet';
import { sentenceFor } from '#/core/lifecycle/sentence_for';
import { WalletRefusedFailure } from '#/core/lifecycle/wallet_refused_failure';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { WalletMessages } from '#/l10n/wallet_messages';

/** Ends an unlock. What the failure says is meant for the user. */
export class UnlockRefused extends Error {
  override readonly name = 'UnlockRefused';

  constructor(readonly failure: Failure) {
    super(failure.words);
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
  if (error instanceof AppLockedError) {
    return new WalletRefusedFailure(WalletMessages.appLocked);
  }
  // The three cases above return without a log line. Of the others only the type is logged, not
  // the message, which may hold details such as a path.
  AppLogger.e(`Unlock: the wallet did not open (${errorType(error)}).`);
  if (error instanceof EngineBusyException) {
    return new WalletRefusedFailure(WalletMessages.stillScanning);
  }
  // notUnlocked is the general sentence, for errors that sentenceFor has no words of its own for.
  return new WalletRefusedFailure(sentenceFor(error, WalletMessages.notUnlocked));
}
