/*
 * Keeps one JSON value in a file, encrypted with AES-256-GCM under a key that scrypt derives from
 * the password and a random salt. Salt, nonce, ciphertext and tag lie in the file in that order
 * with nothing between them, so the lengths below are the file format. Creating or opening gives
 * an object that holds path, salt and key, so later writes need neither the password nor another
 * slow derivation.
 */
import { createCipheriv, createDecipheriv, randomBytes, scrypt } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import { promisify } from 'node:util';
import { replaceFile } from '../storage/atomic_file';

const algorithm = 'aes-256-gcm';
const saltLength = 16;
const nonceLength = 12;
const tagLength = 16;

export interface OpenedFile<Content> {
  readonly file: SealedFile<Content>;
  readonly content: Content;
}

/** A JSON object in one file at exactly the path that was asked for, encrypted under a password. */
export class SealedFile<Content> {
  readonly #path: string;
  readonly #salt: Uint8Array;
  readonly #key: Uint8Array;

  private constructor(path: string, salt: Uint8Array, key: Uint8Array) {
    this.#path = path;
    this.#salt = salt;
    this.#key = key;
  }

  /** Never writes over a file: there may be a wallet in it. */
  static async create<Content>(
    path: string,
    password: string,
    content: Content,
  ): Promise<SealedFile<Content> | 'taken'> {
    if ((await readIfThere(path)) !== null) {
      return 'taken';
    }
    const salt = randomBytes(saltLength);
    const file = new SealedFile<Content>(path, salt, await keyOf(password, salt));
    await file.write(content);
    return file;
  }

  /** Throws only for a disk that fails. */
  static async open<Content>(
    path: string,
    password: string,
  ): Promise<OpenedFile<Content> | 'missing' | 'wrongPassword' | 'damaged'> {
    const bytes = await readIfThere(path);
    if (!bytes) {
      return 'missing';
    }
    // The three parts take 16 + 12 + 16 = 44 bytes. JSON text has at least one byte, so a whole
    // file has 45 or more.
    if (bytes.length <= saltLength + nonceLength + tagLength) {
      return 'damaged';
    }
    const salt = bytes.subarray(0, saltLength);
    const key = await keyOf(password, salt);
    const content = decrypt<Content>(bytes.subarray(saltLength), key);
    return typeof content === 'string'
      ? content
      : { file: new SealedFile<Content>(path, salt, key), content: content.value };
  }

  /** Durable when the promise resolves. */
  async write(content: Content): Promise<void> {
    // GCM must not use a nonce twice under one key, and the key stays the same from write to
    // write.
    const nonce = randomBytes(nonceLength);
    const cipher = createCipheriv(algorithm, this.#key, nonce, { authTagLength: tagLength });
    // The order matters: the tag exists only after final.
    const sealed = [cipher.update(JSON.stringify(content)), cipher.final(), cipher.getAuthTag()];
    await replaceFile(this.#path, Buffer.concat([this.#salt, nonce, ...sealed]), `${this.#path}.tmp`);
  }
}

function decrypt<Content>(
  sealed: Buffer,
  key: Uint8Array,
): { readonly value: Content } | 'wrongPassword' | 'damaged' {
  const cipher = createDecipheriv(algorithm, key, sealed.subarray(0, nonceLength), {
    authTagLength: tagLength,
  });
  cipher.setAuthTag(sealed.subarray(-tagLength));
  // This plaintext is not verified yet. It is parsed only after final has accepted the tag.
  const plain = cipher.update(sealed.subarray(nonceLength, -tagLength));
  try {
    cipher.final();
  } catch {
    // The right password still brings out how the object begins.
    return plain.toString('latin1', 0, 2) === '{"' ? 'damaged' : 'wrongPassword';
  }
  // Wrapped, so that content which is itself a string cannot pass for one of the two failures.
  return { value: JSON.parse(plain.toString()) };
}

/**
 * AES-256 takes 32 bytes. The cost settings are not stored in the file, so changing them would
 * shut out existing files.
 */
async function keyOf(password: string, salt: Uint8Array): Promise<Buffer> {
  return (await promisify(scrypt)(password, salt, 32)) as Buffer;
}

async function readIfThere(path: string): Promise<Buffer | null> {
  try {
    return await readFile(path);
  } catch (error) {
    // Other failures, such as denied access, must not look like a free path to create.
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') {
      return null;
    }
    throw error;
  }
}
