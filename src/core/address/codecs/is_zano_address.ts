import { equalBytes } from '@noble/curves/utils.js';
import { base58xmr } from '@scure/base';
import { zanoAddressPattern } from '../../coins/zano_address';
import { keccak256 } from '../../crypto/keccak256';

const checksumLength = 4;

/** Whether it is an address of the chain, of a wallet or a service, without blanks around it. */
export function isZanoAddress(address: string): boolean {
  if (!zanoAddressPattern.test(address)) {
    return false;
  }
  try {
    const bytes = base58xmr.decode(address);
    const checksum = keccak256(bytes.subarray(0, -checksumLength)).subarray(0, checksumLength);
    return equalBytes(checksum, bytes.subarray(-checksumLength));
  } catch {
    return false; // Its length is impossible.
  }
}
