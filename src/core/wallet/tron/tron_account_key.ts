/*
 * Derives the private key for Tron's fixed path from a recovery phrase.
 */
import { type Bip39Phrase, bip32PrivateKey } from '../../bip39/bip32_private_key';
import { tronAccountPath } from './tron_account_path';

export function tronAccountKey(phrase: Bip39Phrase): Promise<Uint8Array> {
  return bip32PrivateKey(phrase, tronAccountPath);
}
