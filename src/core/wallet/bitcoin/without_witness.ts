import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { RawTx } from '@scure/btc-signer';
import { RawOldTx } from '@scure/btc-signer/script.js';

/** The part of a transaction that its id is the hash of. Takes and gives hexadecimal text. */
export function withoutWitness(raw: string): string {
  return bytesToHex(RawOldTx.encode(RawTx.decode(hexToBytes(raw))));
}
