import {
  createCipheriv,
  createDecipheriv,
  createHash,
  createHmac,
  scrypt,
  timingSafeEqual,
} from 'node:crypto';
import { promisify } from 'node:util';

const deriveBytes = promisify<string, string, number, object, Buffer>(scrypt);

const cipher = 'aes-256-gcm';
const nonceLength = 12;
const tagLength = 16;
const hashLength = 32;

/** How hard each guess at a password is: a third of a second and 128 MB. */
export const usualCost = 2 ** 17;

/** What one password and one salt give. */
export class FolderKeys {
  readonly #sealing: Buffer;
  readonly #nonces: Buffer;
  /** Tells whether a password is the right one. */
  readonly check: string;

  private constructor(
    readonly salt: string,
    bytes: Buffer,
  ) {
    this.#sealing = bytes.subarray(0, 32);
    this.#nonces = bytes.subarray(32, 64);
    this.check = bytes.subarray(64).toString('hex');
  }

  static async derive(password: string, salt: string, cost: number): Promise<FolderKeys> {
    // Systems write the same letter with an accent in two ways.
    const bytes = await deriveBytes(password.normalize('NFKC'), salt, 96, {
      N: cost,
      r: 8,
      p: 1,
      maxmem: 256 * cost * 8,
    });
    return new FolderKeys(salt, bytes);
  }

  fits(check: string): boolean {
    const expected = Buffer.from(this.check);
    const given = Buffer.from(check);
    return given.length === expected.length && timingSafeEqual(given, expected);
  }

  /** The same content gives the same bytes on every device, so that a cloud's program never finds two versions of a file. */
  seal(content: Uint8Array): Buffer {
    const nonce = createHmac('sha256', this.#nonces).update(content).digest().subarray(0, nonceLength);
    const seal = createCipheriv(cipher, this.#sealing, nonce);
    const sealed = Buffer.concat([nonce, seal.update(content), seal.final(), seal.getAuthTag()]);
    return Buffer.concat([sealed, sha256(sealed)]);
  }

  /** Null when it was sealed with other keys, or isn't whole. */
  open(file: Buffer): Buffer | null {
    if (!isWhole(file)) {
      return null;
    }
    const ciphertextEnd = file.length - hashLength - tagLength;
    const open = createDecipheriv(cipher, this.#sealing, file.subarray(0, nonceLength));
    open.setAuthTag(file.subarray(ciphertextEnd, ciphertextEnd + tagLength));
    try {
      return Buffer.concat([open.update(file.subarray(nonceLength, ciphertextEnd)), open.final()]);
    } catch {
      return null;
    }
  }
}

/** Whether all of a sealed file is there, which can be told without its keys. */
export function isWhole(file: Buffer): boolean {
  const end = file.length - hashLength;
  return end >= nonceLength + tagLength && sha256(file.subarray(0, end)).equals(file.subarray(end));
}

export function sha256(bytes: Uint8Array): Buffer {
  return createHash('sha256').update(bytes).digest();
}
