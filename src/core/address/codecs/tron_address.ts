import { createBase58check } from '@scure/base';
import { FormatException } from '#/toolkit/format_exception';
import { sha256 } from '../../crypto/sha256';

const shape = /^T[1-9A-HJ-NP-Za-km-z]{33}$/;
const prefix = 0x41;
const base58check = createBase58check(sha256);

/** Without blanks around it. */
export function isValidTronAddress(text: string): boolean {
  try {
    return tronAddressBytes(text).length > 0;
  } catch {
    return false;
  }
}

/** The 21 bytes that the chain knows an account by. Throws for anything but an address. */
export function tronAddressBytes(address: string): Uint8Array {
  const bytes = shape.test(address) ? base58check.decode(address) : new Uint8Array();
  if (bytes.length !== 21 || bytes[0] !== prefix) {
    throw new FormatException('not a TRON address');
  }
  return bytes;
}

/** From the 20 bytes that contracts know an account by. */
export function tronAddressOf(account: Uint8Array): string {
  return base58check.encode(Uint8Array.of(prefix, ...account));
}
