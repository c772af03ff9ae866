import { StorageMessages } from '#/l10n/storage_messages';
import { WalletMessages } from '#/l10n/wallet_messages';
import {
  AppException,
  InvalidPhraseException,
  MoneroWalletFilesDamagedException,
  WalletException,
  WalletFilesMissingException,
} from '../error/exceptions';
import { isDiskFull } from '../error/is_disk_full';
import { isOutOfReach } from '../error/is_out_of_reach';
import { secretsTrouble } from '../security/secrets_trouble';

/**
 * What a person is told about the error that ended the making or opening of a wallet. Its own text is written for
 * engineers and may quote the recovery phrase.
 */
export function sentenceFor(error: unknown, otherwise: string): string {
  if (error instanceof WalletFilesMissingException) {
    return WalletMessages.filesMissing;
  }
  if (error instanceof MoneroWalletFilesDamagedException || isDamagedKeyFile(error)) {
    return WalletMessages.filesDamaged;
  }
  if (error instanceof InvalidPhraseException) {
    return WalletMessages.phraseInvalid;
  }
  if (isDiskFull(error)) {
    return WalletMessages.diskFull;
  }
  if (isOutOfReach(error)) {
    return StorageMessages.outOfReach;
  }
  // Each engine says it in words of its own: "WRONG_PASSWORD", "invalid password".
  if (error instanceof AppException && error.message.toLowerCase().includes('password')) {
    return WalletMessages.passwordRefused;
  }
  return secretsTrouble(error) ?? otherwise;
}

/** What `KeyFile` says when no try can help. */
function isDamagedKeyFile(error: unknown): boolean {
  return (
    error instanceof WalletException &&
    error.cause === undefined &&
    /not a valid keystore|payload is malformed/.test(error.message)
  );
}
