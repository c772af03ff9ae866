import { AuthException, EngineBusyException } from '#/core/error/exceptions';
import { type Failure, WalletFailure } from '#/core/error/failures';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { AppLockedError } from '#/features/wallets/data/open_wallet';
import { sentences } from '#/features/wallets/data/refusals';
import { sentenceFor } from '#/features/wallets/data/sentence_for';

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
  if (error instanceof AppLockedError) {
    return new WalletFailure(sentences.locked);
  }
  AppLogger.e(`Unlock: the wallet did not open (${errorType(error)}).`);
  if (error instanceof EngineBusyException) {
    return new WalletFailure(
      'The previous wallet is still finishing its scan. Please try again in a moment.',
    );
  }
  return new WalletFailure(sentenceFor(error, "Couldn't open your wallet. Please try again."));
}
