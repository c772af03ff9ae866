import { bytesToHex } from '@noble/hashes/utils.js';
import { letPageDraw } from '#/toolkit/let_page_draw';
import { openAesGcm, sealAesGcm } from '../../crypto/aes_gcm';
import { hkdfSha256 } from '../../crypto/hkdf_sha256';
import { sha256 } from '../../crypto/sha256';
import { BackupCryptoException } from './backup_exceptions';
import { utf8Bytes } from './utf8_bytes';

export const keyLength = 32;
export const nonceLength = 12;
export const tagLength = 16;

interface SealInput {
  readonly key: Uint8Array;
  readonly nonce: Uint8Array;
  /** Not part of the result, but it opens only with the same. */
  readonly aad: Uint8Array;
}

/** What the backup's keys are made and used with. Whoever holds a key or an opened text fills it with zeros when done. */
export const BackupCrypto = {
  /** For short texts: it is done on the spot. */
  sha256Hex: (bytes: Uint8Array): string => bytesToHex(sha256(bytes)),

  /** The same for whole backups, while the page goes on. To hand over megabytes is a piece of work by itself. */
  async largeSha256Hex(bytes: Uint8Array): Promise<string> {
    await letPageDraw();
    const digest = await crypto.subtle.digest('SHA-256', bytes as BufferSource);
    await letPageDraw();
    return bytesToHex(new Uint8Array(digest));
  },

  deriveKey: (secret: Uint8Array, { info, salt }: { info: string; salt: string }): Promise<Uint8Array> =>
    hkdfSha256({ secret, info: utf8Bytes(info), salt: utf8Bytes(salt), length: keyLength }),

  /** The ciphertext, followed by its tag. */
  async seal(plaintext: Uint8Array, input: SealInput): Promise<Uint8Array> {
    return sealAesGcm(plaintext, checked(input));
  },

  /** Throws a `BackupCryptoException` when anything differs from what was sealed. */
  async open(ciphertext: Uint8Array, input: SealInput): Promise<Uint8Array> {
    const parameters = checked(input);
    if (ciphertext.length < tagLength) {
      throw new BackupCryptoException('ciphertext shorter than its tag');
    }
    try {
      return await openAesGcm(ciphertext, parameters);
    } catch (error) {
      if (error instanceof Error && error.name === 'OperationError') {
        throw new BackupCryptoException('authentication failed');
      }
      throw error;
    }
  },
};

function checked({ key, nonce, aad }: SealInput) {
  if (key.length !== keyLength) {
    throw new RangeError(`key must be ${keyLength} bytes`);
  }
  if (nonce.length !== nonceLength) {
    throw new RangeError(`nonce must be ${nonceLength} bytes`);
  }
  return { key, nonce, associatedData: aad };
}
