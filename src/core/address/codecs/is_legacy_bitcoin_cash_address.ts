import { createBase58check } from '@scure/base';
import { sha256 } from '../../crypto/sha256';

const shape = /^[13][1-9A-HJ-NP-Za-km-z]{25,34}$/;
const base58check = createBase58check(sha256);

/** Whether the text is an address in the form that Bitcoin Cash took over from Bitcoin. */
export function isLegacyBitcoinCashAddress(text: string): boolean {
  const address = text.trim();
  if (!shape.test(address)) {
    return false;
  }
  try {
    const bytes = base58check.decode(address);
    return bytes.length === 21 && (bytes[0] === 0 || bytes[0] === 5);
  } catch {
    return false;
  }
}
