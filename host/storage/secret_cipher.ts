import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';

/** A secret as it lies on the disk: sealed with a key of its own, which is sealed with the master key. */
export interface SealedSecret {
  /** Names the master key. */
  readonly master: string;
  readonly key: string;
  readonly value: string;
}

const algorithm = 'aes-256-gcm';
const nonceLength = 12;
const tagLength = 16;

/** The name is bound in: a record that was put in another one's place doesn't open. */
export function sealSecret(name: string, value: string, master: string, masterKey: Uint8Array): SealedSecret {
  const key = randomBytes(32);
  return {
    master,
    key: seal(key, masterKey, `key:${name}`),
    value: seal(Buffer.from(value), key, `value:${name}`),
  };
}

/** Throws when the record was changed, belongs to another name or was sealed with another master key. */
export function openSecret(name: string, secret: SealedSecret, masterKey: Uint8Array): string {
  const key = open(secret.key, masterKey, `key:${name}`);
  return open(secret.value, key, `value:${name}`).toString();
}

function seal(plain: Uint8Array, key: Uint8Array, bound: string): string {
  const nonce = randomBytes(nonceLength);
  const cipher = createCipheriv(algorithm, key, nonce, { authTagLength: tagLength });
  cipher.setAAD(Buffer.from(bound));
  const sealed = [nonce, cipher.update(plain), cipher.final(), cipher.getAuthTag()];
  return Buffer.concat(sealed).toString('base64');
}

function open(sealed: string, key: Uint8Array, bound: string): Buffer {
  const bytes = Buffer.from(sealed, 'base64');
  const nonce = bytes.subarray(0, nonceLength);
  const decipher = createDecipheriv(algorithm, key, nonce, { authTagLength: tagLength });
  decipher.setAAD(Buffer.from(bound));
  decipher.setAuthTag(bytes.subarray(-tagLength));
  return Buffer.concat([decipher.update(bytes.subarray(nonceLength, -tagLength)), decipher.final()]);
}
