import { base58xmr } from '@scure/base';
import { keccak256 } from '../../crypto/keccak256';
import { decodeBase58 } from './decode_base58';

const prefix = 'Zx';
const keyLength = 32;
const checksumLength = 4;

/** Names the owner of practice coins. An address of the real chain has another checksum and is refused. */
export function practiceAddressOf(spendKey: Uint8Array, viewKey: Uint8Array): string {
  const keys = new Uint8Array([...spendKey, ...viewKey]);
  const checksum = keccak256(new Uint8Array([...new TextEncoder().encode('practice'), ...keys]));
  return prefix + base58xmr.encode(new Uint8Array([...keys, ...checksum.subarray(0, checksumLength)]));
}

/** The key that signs for the owner of the address; null for anything but an address of the practice ledger. */
export function spendKeyIn(address: string): Uint8Array | null {
  const bytes = decodeBase58(address.slice(prefix.length));
  if (bytes?.length !== 2 * keyLength + checksumLength) {
    return null;
  }
  const spendKey = bytes.subarray(0, keyLength);
  const viewKey = bytes.subarray(keyLength, 2 * keyLength);
  return practiceAddressOf(spendKey, viewKey) === address ? spendKey : null;
}
