import type { Address } from '@solana/kit';

/** Stands where an account could name somebody and doesn't. */
export const nobody = '11111111111111111111111111111111' as Address;
