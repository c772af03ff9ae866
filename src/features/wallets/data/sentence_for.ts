import {
  AppException,
  InvalidPhraseException,
  MoneroWalletFilesDamagedException,
} from '#/core/error/exceptions';
import { secretsTrouble } from '#/core/security/secrets_trouble';

/**
 * What a person is told about the error that ended the making or opening of a wallet. Its own text is written for
 * engineers and may quote the recovery phrase.
 */
export function sentenceFor(error: unknown, otherwise: string): string {
  if (error instanceof MoneroWalletFilesDamagedException) {
    return "This wallet's files on this device are damaged and could not be repaired. Your funds are safe on the blockchain: restore the wallet from its recovery phrase via Manage wallets.";
  }
  if (error instanceof InvalidPhraseException) {
    return 'This is not a valid recovery phrase. Check the spelling and the order of its words.';
  }
  if (isDiskFull(error)) {
    return 'The disk is full. Free some space, then try again.';
  }
  // Each engine says it in words of its own: "WRONG_PASSWORD", "invalid password".
  if (error instanceof AppException && error.message.toLowerCase().includes('password')) {
    return "This wallet's file doesn't open with the password that this device keeps for it. Your funds are safe on the blockchain: restore the wallet from its recovery phrase via Manage wallets.";
  }
  return secretsTrouble(error) ?? otherwise;
}

/** Stores give a code, engines only a text. */
function isDiskFull(error: unknown): boolean {
  const code = error instanceof Error && 'code' in error ? error.code : null;
  return code === 'ENOSPC' || /ENOSPC|disk is full/.test(`${error}`);
}
