/*
 * Gives the addresses of the original token program and of Token-2022.
 */
import type { Address } from '@solana/kit';

export const tokenPrograms = {
  older: 'TokenkegQfeZyiNwAJbNbGKPFXCWuBvf9Ss623VQ5DA' as Address,
  newer: 'TokenzQdBNbLqP5VEhdkAS6EPFLC1PHnBqCXEpPxuEb' as Address,
};
