import { fromBase64, toBase64 } from '#/toolkit/base64';
import { token } from '#/toolkit/locator';
import { constantTimeEquals } from '../crypto/constant_time_equals';
import { pbkdf2Sha256 } from '../crypto/pbkdf2_sha256';
import { type SecureRandom, secureRandom } from '../crypto/secure_random';

const rounds = 100_000;
const saltLength = 16;
const keyLength = 32;

/**
 * Too many PINs would match a key of less than 16 bytes, and every PIN an empty one. Count and key have an upper
 * bound, so that a damaged record can't keep the device busy for hours.
 */
const recordPattern = /^pbkdf2\$([1-9]\d{0,6})\$([^$]+)\$([^$]{24,88})$/;

/** Makes and checks the records that stand for PINs: `pbkdf2$100000$SALT$KEY`, the bytes in base64. */
export class PinHasher {
  readonly #random: SecureRandom;
  #prepared: { readonly pin: string; readonly record: Promise<string> } | null = null;

  constructor(random: SecureRandom = secureRandom) {
    this.#random = random;
  }

  /** Stands in for a missing record: no PIN is known to match it, and a check takes as long as any other. */
  static unmatchableRecord(random: SecureRandom): string {
    return formatRecord(random(saltLength), random(keyLength));
  }

  hash(pin: string): Promise<string> {
    const prepared = this.#prepared;
    this.#prepared = null;
    return prepared?.pin === pin ? prepared.record : this.#hashNow(pin);
  }

  /** Starts the work of the `hash` that will probably follow. */
  prepare(pin: string): void {
    const record = this.#hashNow(pin);
    // `hash` passes the error on.
    record.catch(() => {});
    this.#prepared = { pin, record };
  }

  forgetPrepared(): void {
    this.#prepared = null;
  }

  /** False for a damaged record too. */
  async verify(pin: string, record: string): Promise<boolean> {
    const expected = parseRecord(record);
    if (!expected) {
      return false;
    }
    const { salt, iterations, key } = expected;
    return constantTimeEquals(await deriveKey(pin, salt, iterations, key.length), key);
  }

  async #hashNow(pin: string): Promise<string> {
    const salt = this.#random(saltLength);
    return formatRecord(salt, await deriveKey(pin, salt, rounds, keyLength));
  }
}

function deriveKey(pin: string, salt: Uint8Array, iterations: number, length: number): Promise<Uint8Array> {
  return pbkdf2Sha256({ password: new TextEncoder().encode(pin), salt, iterations, length });
}

function formatRecord(salt: Uint8Array, key: Uint8Array): string {
  return ['pbkdf2', rounds, toBase64(salt), toBase64(key)].join('$');
}

function parseRecord(record: string) {
  const [, count, salt, key] = recordPattern.exec(record) ?? [];
  if (!count || !salt || !key) {
    return null;
  }
  try {
    return { iterations: Number(count), salt: fromBase64(salt), key: fromBase64(key) };
  } catch {
    // Not base64: no PIN matches.
    return null;
  }
}

export const pinHasherToken = token<PinHasher>('PinHasher');
