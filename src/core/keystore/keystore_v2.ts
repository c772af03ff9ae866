import { base64 } from '@scure/base';
import { FormatException } from '#/toolkit/format_exception';
import { openAesGcm, sealAesGcm } from '../crypto/aes_gcm';
import { hkdfSha256 } from '../crypto/hkdf_sha256';
import { secureRandom } from '../crypto/secure_random';
import type { JsonObject } from '../utils/json_object';

export type KeystoreChain = 'bitcoin' | 'bitcoin-cash' | 'zcash' | 'evm' | 'solana' | 'payments';

/** Whose key file it is. It is sealed in, so that a file never opens as one of another chain. */
export type KeystoreNamespace = `rivevir-ovuvor/${KeystoreChain}-keystore/v2`;

export interface KeystoreV2 {
  readonly salt: Uint8Array;
  readonly nonce: Uint8Array;
  readonly ct: Uint8Array;
}

const kdf = 'hkdf-sha256';
const saltLength = 16;
const nonceLength = 12;

export function keystoreNamespaceOf(chain: KeystoreChain): KeystoreNamespace {
  return `rivevir-ovuvor/${chain}-keystore/v2`;
}

export function newKeystoreV2Salt(): Uint8Array {
  return secureRandom(saltLength);
}

/** Fast, so only for a password that nobody can guess: see `isWalletSecretPassword`. */
export function deriveKeystoreKeyV2(
  password: string,
  salt: Uint8Array,
  namespace: KeystoreNamespace,
): Promise<Uint8Array> {
  return hkdfSha256({ secret: utf8(password), salt, info: utf8(namespace), length: 32 });
}

/** Answers the text of the file. The key must come from the same salt. */
export async function sealKeystoreV2(
  namespace: KeystoreNamespace,
  key: Uint8Array,
  payload: Uint8Array,
  salt: Uint8Array,
): Promise<string> {
  const nonce = secureRandom(nonceLength);
  const ct = await sealAesGcm(payload, { key, nonce, associatedData: utf8(namespace) });
  return JSON.stringify({
    v: 2,
    kdf,
    salt: base64.encode(salt),
    nonce: base64.encode(nonce),
    ct: base64.encode(ct),
  });
}

/** Throws a `FormatException` for anything but a version 2 key file. */
export function parseKeystoreV2(json: JsonObject): KeystoreV2 {
  if (json.v !== 2 || json.kdf !== kdf) {
    throw notKeystore();
  }
  const file = { salt: bytesOf(json.salt), nonce: bytesOf(json.nonce), ct: bytesOf(json.ct) };
  if (file.salt.length !== saltLength || file.nonce.length !== nonceLength) {
    throw new FormatException('v2 keystore salt or nonce has the wrong size');
  }
  return file;
}

/** Throws when the password or namespace is another one, or the file is damaged. */
export async function decryptKeystoreV2(
  { salt, nonce, ct }: KeystoreV2,
  namespace: KeystoreNamespace,
  password: string,
): Promise<Uint8Array> {
  const key = await deriveKeystoreKeyV2(password, salt, namespace);
  return openAesGcm(ct, { key, nonce, associatedData: utf8(namespace) });
}

function bytesOf(value: unknown): Uint8Array {
  if (typeof value !== 'string') {
    throw notKeystore();
  }
  try {
    return base64.decode(value);
  } catch {
    throw notKeystore();
  }
}

function notKeystore(): FormatException {
  return new FormatException('not a v2 keystore');
}

function utf8(text: string): Uint8Array {
  return new TextEncoder().encode(text);
}
