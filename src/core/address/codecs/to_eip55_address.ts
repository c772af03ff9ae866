import { hex } from '@scure/base';
import { keccak256 } from '../../crypto/keccak256';

/** The address with the letter case that serves as its checksum. */
export function toEip55Address(address: string): string {
  const digits = address.trim().replace(/^0x/i, '').toLowerCase();
  const hash = hex.encode(keccak256(new TextEncoder().encode(digits)));
  return `0x${digits.replace(/[a-f]/g, (digit, at: number) => (hash.charAt(at) >= '8' ? digit.toUpperCase() : digit))}`;
}
