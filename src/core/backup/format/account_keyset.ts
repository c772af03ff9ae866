import { base64 } from '@scure/base';
import { FormatException } from '#/toolkit/format_exception';
import type { SecureRandom } from '../../crypto/secure_random';
import type { JsonObject } from '../../utils/json_object';
import { JsonRecord } from '../../utils/json_record';
import { BackupCrypto, keyLength, nonceLength, tagLength } from './backup_crypto';
import { BackupCryptoException } from './backup_exceptions';
import { utf8Bytes } from './utf8_bytes';

const kind = 'tw-backup-keyset';
const recordVersion = 1;
const wrappedLength = nonceLength + keyLength + tagLength;

/**
 * The root of all keys of one account: each of its devices has the same. It never encrypts content itself, but the data
 * keys, of which each backup and each sealed phrase has its own.
 */
export class AccountKeyset {
  readonly keysetId: string;
  readonly version: number;
  /** Milliseconds since 1970. */
  readonly createdAtMs: number;
  #rootKey: Uint8Array | null;

  /** Keeps a copy of the key. */
  constructor(fields: {
    readonly keysetId: string;
    readonly version: number;
    readonly createdAtMs: number;
    readonly rootKey: Uint8Array;
  }) {
    if (fields.keysetId === '') {
      throw new RangeError('keysetId must not be empty');
    }
    if (fields.version < 1) {
      throw new RangeError('version must be >= 1');
    }
    if (fields.rootKey.length !== keyLength) {
      throw new RangeError(`rootKey must be ${keyLength} bytes`);
    }
    this.keysetId = fields.keysetId;
    this.version = fields.version;
    this.createdAtMs = fields.createdAtMs;
    this.#rootKey = fields.rootKey.slice();
  }

  static generate(keysetId: string, createdAtMs: number, random: SecureRandom): AccountKeyset {
    const rootKey = random(keyLength);
    try {
      return new AccountKeyset({ keysetId, version: 1, createdAtMs, rootKey });
    } finally {
      rootKey.fill(0);
    }
  }

  /** Reads what `toStorageJson` made. Throws a `FormatException` or `RangeError` for anything else. */
  static fromStorageJson(json: unknown): AccountKeyset {
    const record = new JsonRecord(json);
    if (record.textOrNull('kind') !== kind || record.integerOrNull('v') !== recordVersion) {
      throw new FormatException('not a tw-backup keyset record');
    }
    const rootKey = rootKeyIn(record.text('rootKey'));
    try {
      return new AccountKeyset({
        keysetId: record.text('keysetId'),
        version: record.integer('version'),
        createdAtMs: record.integer('createdAtMs'),
        rootKey,
      });
    } finally {
      rootKey.fill(0);
    }
  }

  /** With the root key in the clear. */
  toStorageJson(): JsonObject {
    const { keysetId, version, createdAtMs } = this;
    const rootKey = base64.encode(this.#livingKey());
    return { kind, v: recordVersion, keysetId, version, createdAtMs, rootKey };
  }

  /** `context` names what the key protects: it unwraps only with the same. */
  async wrapDataKey(dataKey: Uint8Array, context: string, random: SecureRandom): Promise<Uint8Array> {
    if (dataKey.length !== keyLength) {
      throw new RangeError(`dataKey must be ${keyLength} bytes`);
    }
    const nonce = random(nonceLength);
    const sealed = await this.#withWrapKey((key) =>
      BackupCrypto.seal(dataKey, { key, nonce, aad: this.#aadOf(context) }),
    );
    const wrapped = new Uint8Array(wrappedLength);
    wrapped.set(nonce);
    wrapped.set(sealed, nonceLength);
    return wrapped;
  }

  /** Throws a `BackupCryptoException` when it was wrapped by another keyset or for another context. */
  async unwrapDataKey(wrapped: Uint8Array, context: string): Promise<Uint8Array> {
    if (wrapped.length !== wrappedLength) {
      throw new BackupCryptoException('wrapped data key has wrong length');
    }
    const nonce = wrapped.subarray(0, nonceLength);
    return this.#withWrapKey((key) =>
      BackupCrypto.open(wrapped.subarray(nonceLength), { key, nonce, aad: this.#aadOf(context) }),
    );
  }

  /** Wipes the root key. From then on only the other fields can be used. */
  destroy(): void {
    this.#rootKey?.fill(0);
    this.#rootKey = null;
  }

  toString(): string {
    return `AccountKeyset(${this.keysetId} v${this.version}, created ${this.createdAtMs})`;
  }

  async #withWrapKey<T>(use: (key: Uint8Array) => Promise<T>): Promise<T> {
    const key = await BackupCrypto.deriveKey(this.#livingKey(), {
      info: 'tw-backup/v1/wrap',
      salt: this.keysetId,
    });
    try {
      return await use(key);
    } finally {
      key.fill(0);
    }
  }

  #aadOf(context: string): Uint8Array {
    return utf8Bytes(`tw-backup/v1/datakey|${this.keysetId}|${context}`);
  }

  #livingKey(): Uint8Array {
    if (!this.#rootKey) {
      // Whatever were sealed now would open with a key of zeros.
      throw new Error('this keyset is destroyed');
    }
    return this.#rootKey;
  }
}

function rootKeyIn(text: string): Uint8Array {
  try {
    return base64.decode(text);
  } catch {
    throw new FormatException('rootKey is not base64');
  }
}
