/*
 * Trims, then keeps the letter case, which base58 distinguishes.
 */
import { isMoneroAddress } from '../codecs/is_monero_address';

export function canonical(text: string): string | null {
  const address = text.trim();
  return isMoneroAddress(address) ? address : null;
}
