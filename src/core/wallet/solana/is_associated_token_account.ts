import { equalBytes } from '@noble/curves/utils.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { base58 } from '@scure/base';
import { associatedTokenProgram, tokenPrograms } from './solana_programs';

/** Every other one gives an address, and the first that does counts. */
const bumps = Array.from({ length: 40 }, (_, tries) => Uint8Array.of(255 - tries));
const end = concatBytes(base58.decode(associatedTokenProgram), utf8ToBytes('ProgramDerivedAddress'));

/**
 * Whether an address is the one that follows from a wallet and a mint, where nobody else can ever have an account. Tells it
 * at once, while `SolanaDerivedAddresses` takes its time.
 */
export function isAssociatedTokenAccount(address: string, mint: string, owner: string): boolean {
  const wanted = base58.decode(address);
  return tokenPrograms.some((program) => {
    const seeds = concatBytes(...[owner, program, mint].map((part) => base58.decode(part)));
    return bumps.some((bump) => equalBytes(sha256(concatBytes(seeds, bump, end)), wanted));
  });
}
