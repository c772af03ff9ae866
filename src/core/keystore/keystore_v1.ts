/*
 * Seals, parses and opens key files of version 1, whose key comes from the password through
 * PBKDF2. Sealing and opening share one function for the key and the associated data, so the two
 * can't drift apart. A file has to be parsed before it is decrypted, since parsing bounds the work
 * that the file may ask for.
 */
import { base64 } from '@scure/base';
import { FormatException } from '#/toolkit/format_exception';
import { type AesGcmInput, openAesGcm, sealAesGcm } from '../crypto/aes_gcm';
import { pbkdf2Sha256 } from '../crypto/pbkdf2_sha256';
import { secureRandom } from '../crypto/secure_random';
import type { JsonObject } from '../utils/json_object';
import { JsonRecord } from '../utils/json_record';
import type { KeystoreChain } from './keystore_v2';

/**
 * For new files only. Each file stores its own count, so older ones still open after a change
 * here.
 */
const iterations = 100_000;
const mostIterations = 1_000_000;

export interface KeystoreV1 {
  readonly iterations: number;
  readonly salt: Uint8Array;
  readonly nonce: Uint8Array;
  readonly ct: Uint8Array;
}

/** Answers the text of a version 1 key file. Slow on purpose: its passwords are those that people choose. */
export async function sealKeystoreV1(
  chain: KeystoreChain,
  password: string,
  payload: Uint8Array,
): Promise<string> {
  // Both are new for each file. AES-GCM breaks down when a nonce is used twice with one key, and a
  // new salt gives a new key as well.
  const salt = secureRandom(16);
  const nonce = secureRandom(12);
  const ct = await sealAesGcm(payload, await cipherOf(chain, password, { iterations, salt, nonce }));
  return JSON.stringify({
    v: 1,
    kdf: 'pbkdf2-hmac-sha256',
    iter: iterations,
    salt: base64.encode(salt),
    nonce: base64.encode(nonce),
    ct: base64.encode(ct),
  });
}

/** Throws for anything but the members of a version 1 key file. */
export function parseKeystoreV1(json: JsonObject): KeystoreV1 {
  const file = new JsonRecord(json);
  const iterations = file.integer('iter');
  // Checked before any derivation, because the count comes from the file: with 1,000,001 a read is
  // refused at once instead of running that long.
  if (iterations < 1 || iterations > mostIterations) {
    throw new FormatException('keystore work factor out of range');
  }
  const bytesOf = (name: string) => base64.decode(file.text(name));
  return { iterations, salt: bytesOf('salt'), nonce: bytesOf('nonce'), ct: bytesOf('ct') };
}

/** Throws when the password or chain is another one, or the file is damaged. */
export async function decryptKeystoreV1(
  file: KeystoreV1,
  chain: KeystoreChain,
  password: string,
): Promise<Uint8Array> {
  // The tag of AES-GCM covers the ciphertext and the associated data, so a wrong key, another
  // chain or a changed byte all end in a throw.
  return openAesGcm(file.ct, await cipherOf(chain, password, file));
}

async function cipherOf(
  chain: KeystoreChain,
  password: string,
  { iterations, salt, nonce }: Omit<KeystoreV1, 'ct'>,
): Promise<AesGcmInput> {
  const bytes = new TextEncoder();
  const key = await pbkdf2Sha256({ password: bytes.encode(password), salt, iterations, length: 32 });
  // The chain enters here and not in the key. For `bitcoin` the text is
  // `rivevir-ovuvor/bitcoin-keystore/v1`; any change to it would leave existing files impossible
  // to open.
  return { key, nonce, associatedData: bytes.encode(`rivevir-ovuvor/${chain}-keystore/v1`) };
}
