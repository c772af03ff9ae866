/**
 * A BIP-44 path; changing it gives other addresses for the same phrase.
 */
export const tronAccountPath = "m/44'/195'/0'/0/0";
