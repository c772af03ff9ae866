/** The hash that chains use: SHA-3 as it was before its standard changed the padding. */
export { keccak_256 as keccak256 } from '@noble/hashes/sha3.js';
