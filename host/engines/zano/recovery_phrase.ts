import { createCipheriv, createDecipheriv, scrypt } from 'node:crypto';
import { promisify } from 'node:util';
import { entropyToMnemonic, mnemonicToEntropy } from '@scure/bip39';
import { wordlist } from '@scure/bip39/wordlists/english.js';
import { sha256 } from '#/core/crypto/sha256';
import { EngineRefusal } from '../engine_refusal';

/**
 * 25 words: 24 hold the wallet's secret, the last one checks them. With that many, a phrase of this chain is never
 * taken for one of another chain.
 *
 * A password turns the secret into another one of the same form. So each password gives a phrase of its own for the
 * same wallet, and the phrase together with its password always leads back to it.
 */
export async function writeRecoveryPhrase(secret: Uint8Array, password: string): Promise<string> {
  const written = password ? await cipherSecret(secret, password, createCipheriv) : secret;
  return `${entropyToMnemonic(written, wordlist)} ${lastWordOf(written)}`;
}

export async function readRecoveryPhrase(phrase: string, password: string): Promise<Uint8Array> {
  const words = phrase.trim().toLowerCase().split(/\s+/);
  const written = readWords(words.slice(0, -1).join(' '));
  if (!written || words.at(-1) !== lastWordOf(written)) {
    throw new EngineRefusal('the recovery phrase is wrong');
  }
  return password ? cipherSecret(written, password, createDecipheriv) : written;
}

function readWords(words: string): Uint8Array | null {
  try {
    const secret = mnemonicToEntropy(words, wordlist);
    return secret.length === 32 ? secret : null;
  } catch {
    // The error quotes the words.
    return null;
  }
}

function lastWordOf(secret: Uint8Array): string {
  const [high = 0, low = 0] = sha256(
    new Uint8Array([...new TextEncoder().encode('practice phrase'), ...secret]),
  );
  return wordlist[((high << 8) | low) % wordlist.length] ?? '';
}

/** Block by block, because the result must not be longer: the secret is random, so no two blocks are alike. */
async function cipherSecret(
  secret: Uint8Array,
  password: string,
  create: typeof createCipheriv | typeof createDecipheriv,
): Promise<Uint8Array> {
  const key = (await promisify(scrypt)(password, 'practice phrase', 32)) as Buffer;
  const cipher = create('aes-256-ecb', key, null).setAutoPadding(false);
  return new Uint8Array([...cipher.update(secret), ...cipher.final()]);
}
