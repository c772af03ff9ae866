/*
 * Returns the trimmed text, as base58 spells bytes one way.
 */
import { isValidSolanaAddress } from '../codecs/is_valid_solana_address';

export function canonical(text: string): string | null {
  return isValidSolanaAddress(text) ? text.trim() : null;
}
