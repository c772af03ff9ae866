import { numberToBytesLE } from '@noble/curves/utils.js';

/** The three steps to a shielded account, m/32'/133'/account', as they enter the hashes. */
export const hardenedPath = (account: number): readonly Uint8Array[] =>
  [32, 133, account].map((step) => numberToBytesLE(step + 0x8000_0000, 4));
