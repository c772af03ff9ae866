import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { sha256 } from '../../crypto/sha256';

/** A block of the chain, with its hash as it is written. */
export interface Checkpoint {
  readonly height: number;
  readonly hash: string;
}

/** The first block after the chain parted from Bitcoin, and a later one that other forks of it lack. */
export const bitcoinCashCheckpoints: readonly Checkpoint[] = [
  { height: 478_559, hash: '000000000000000000651ef99cb9fcbe0dadde1d424bd9f15ff20136191a5eec' },
  { height: 950_000, hash: '00000000000000000046655be4cd21fd8ee3c59cf9218f3b349c5ea78538fabf' },
];

/** Null when there is no header in hexadecimal. */
export function blockHash(header: unknown): string | null {
  if (typeof header !== 'string' || !/^([0-9a-f]{2})+$/i.test(header)) {
    return null;
  }
  return bytesToHex(sha256(sha256(hexToBytes(header))).reverse());
}
