import { BackupCrypto, nonceLength } from '../backup_crypto';
import { BackupCryptoException, CorruptSectionException } from '../backup_exceptions';
import { utf8Bytes } from '../utf8_bytes';
import type { GenerationHeader } from './generation_header';
import { padSection, unpadSection } from './section_padding';

export interface SealedSection {
  readonly nonce: Uint8Array;
  /** The padded section, encrypted, and the tag. */
  readonly ct: Uint8Array;
}

/** Each section has a key of its own, and opens only under its name and with the header that it was sealed with. */
export class SectionCipher {
  readonly #generationId: string;
  readonly #headerBytes: Uint8Array;
  readonly #dataKey: Uint8Array;

  /** The data key stays the caller's, who wipes it. */
  constructor(header: GenerationHeader, dataKey: Uint8Array) {
    this.#generationId = header.generationId;
    this.#headerBytes = header.aadBytes();
    this.#dataKey = dataKey;
  }

  async seal(name: string, plaintext: Uint8Array, nonce: Uint8Array): Promise<SealedSection> {
    const padded = padSection(plaintext, name);
    try {
      const ct = await this.#withKey(name, (key, aad) => BackupCrypto.seal(padded, { key, nonce, aad }));
      return { nonce, ct };
    } finally {
      padded.fill(0);
    }
  }

  /** Throws a `CorruptSectionException` for anything but what `seal` made. */
  async open(name: string, { nonce, ct }: SealedSection): Promise<Uint8Array> {
    if (nonce.length !== nonceLength) {
      throw new CorruptSectionException(name, 'malformed nonce');
    }
    const padded = await this.#withKey(name, (key, aad) => BackupCrypto.open(ct, { key, nonce, aad })).catch(
      (error) => {
        throw error instanceof BackupCryptoException
          ? new CorruptSectionException(name, 'authentication failed')
          : error;
      },
    );
    try {
      return unpadSection(padded, name);
    } finally {
      padded.fill(0);
    }
  }

  async #withKey<T>(name: string, use: (key: Uint8Array, aad: Uint8Array) => Promise<T>): Promise<T> {
    const key = await BackupCrypto.deriveKey(this.#dataKey, {
      info: `tw-backup/v1/section/${name}`,
      salt: this.#generationId,
    });
    try {
      return await use(key, this.#aadOf(name));
    } finally {
      key.fill(0);
    }
  }

  /** Header, a zero and the name. */
  #aadOf(name: string): Uint8Array {
    const nameBytes = utf8Bytes(name);
    const aad = new Uint8Array(this.#headerBytes.length + 1 + nameBytes.length);
    aad.set(this.#headerBytes);
    aad.set(nameBytes, this.#headerBytes.length + 1);
    return aad;
  }
}
