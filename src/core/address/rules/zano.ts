import { isZanoAddress } from '../codecs/is_zano_address';
import { spendKeyIn } from '../codecs/practice_zano_address';

/** Wallets of the practice ledger have addresses of their own, which the real chain refuses. */
export function canonical(text: string): string | null {
  const address = text.trim();
  return isZanoAddress(address) || spendKeyIn(address) !== null ? address : null;
}
