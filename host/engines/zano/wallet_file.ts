import { createCipheriv, createDecipheriv, randomBytes, scrypt } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import { promisify } from 'node:util';
import { replaceFile } from '../../storage/atomic_file';
import { EngineRefusal } from '../engine_refusal';

/** What a wallet file keeps. */
export interface WalletContent {
  /** Hexadecimal. */
  readonly secret: string;
  /** Up to where the wallet knows the chain. */
  readonly height: number;
  /** Asset ids that the user added. */
  readonly assets: readonly string[];
}

const algorithm = 'aes-256-gcm';
const saltLength = 16;
const nonceLength = 12;
const tagLength = 16;

/** One encrypted file at exactly the path that was asked for. */
export class WalletFile {
  readonly #path: string;
  readonly #salt: Uint8Array;
  readonly #key: Uint8Array;

  private constructor(path: string, salt: Uint8Array, key: Uint8Array) {
    this.#path = path;
    this.#salt = salt;
    this.#key = key;
  }

  /** Never writes over a file: there may be a wallet in it. */
  static async create(path: string, password: string, content: WalletContent): Promise<WalletFile> {
    if ((await readIfThere(path)) !== null) {
      throw new EngineRefusal('there is a file already where the new wallet belongs');
    }
    const salt = randomBytes(saltLength);
    const file = new WalletFile(path, salt, await keyOf(password, salt));
    await file.write(content);
    return file;
  }

  static async open(
    path: string,
    password: string,
  ): Promise<{ readonly file: WalletFile; readonly content: WalletContent }> {
    const bytes = await readIfThere(path);
    if (!bytes) {
      throw new EngineRefusal('there is no wallet file');
    }
    const salt = bytes.subarray(0, saltLength);
    const key = await keyOf(password, salt);
    return { file: new WalletFile(path, salt, key), content: decrypt(bytes.subarray(saltLength), key) };
  }

  /** Durable when the promise resolves. */
  async write(content: WalletContent): Promise<void> {
    const nonce = randomBytes(nonceLength);
    const cipher = createCipheriv(algorithm, this.#key, nonce, { authTagLength: tagLength });
    const sealed = [cipher.update(JSON.stringify(content)), cipher.final(), cipher.getAuthTag()];
    await replaceFile(this.#path, Buffer.concat([this.#salt, nonce, ...sealed]), `${this.#path}.tmp`);
  }
}

function decrypt(sealed: Buffer, key: Uint8Array): WalletContent {
  try {
    const cipher = createDecipheriv(algorithm, key, sealed.subarray(0, nonceLength), {
      authTagLength: tagLength,
    });
    cipher.setAuthTag(sealed.subarray(-tagLength));
    const plain = [cipher.update(sealed.subarray(nonceLength, -tagLength)), cipher.final()];
    return JSON.parse(Buffer.concat(plain).toString());
  } catch {
    throw new EngineRefusal('the password is wrong, or the wallet file is damaged');
  }
}

async function keyOf(password: string, salt: Uint8Array): Promise<Buffer> {
  return (await promisify(scrypt)(password, salt, 32)) as Buffer;
}

async function readIfThere(path: string): Promise<Buffer | null> {
  try {
    return await readFile(path);
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') {
      return null;
    }
    throw error;
  }
}
