/*
 * Trims first, because isValidTronAddress refuses blanks around the address.
 */
import { isValidTronAddress } from '../codecs/tron_address';

export function canonical(text: string): string | null {
  const address = text.trim();
  return isValidTronAddress(address) ? address : null;
}
