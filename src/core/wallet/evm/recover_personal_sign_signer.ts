import { bytesToHex } from '@noble/hashes/utils.js';
import { eip191Signer } from 'micro-eth-signer';

/** Whose signature of a message it is. Null: nobody's. */
export function recoverPersonalSignSigner(message: Uint8Array, signature: Uint8Array): string | null {
  try {
    return eip191Signer.recoverAddress(bytesToHex(signature), message);
  } catch {
    return null;
  }
}
