import { pbkdf2 } from '../crypto/pbkdf2';

/** The 64 bytes that all keys of a phrase come from, for a phrase whose words have single spaces between them. */
export function bip39Seed(phrase: string, passphrase: string): Promise<Uint8Array> {
  return bip39SeedOfTexts(phrase.normalize('NFKD'), passphrase.normalize('NFKD'));
}

/** The same for texts that are taken as they are, accents and all: other texts would give other keys. */
export function bip39SeedOfTexts(phrase: string, passphrase: string): Promise<Uint8Array> {
  const bytes = new TextEncoder();
  return pbkdf2('SHA-512', {
    password: bytes.encode(phrase),
    salt: bytes.encode(`mnemonic${passphrase}`),
    iterations: 2048,
    length: 64,
  });
}
