import type { Asset } from '#/core/assets/asset';
import { isEffectivelyUnlimitedAllowance } from './is_effectively_unlimited_allowance';

/** Nobody takes more units for next to nothing. */
const smallNumber = 10n ** 12n;

/**
 * Collectibles leave by the same calls as other tokens: "7 units" may be the seventh of them, and worth a house. Others, such
 * as names, have numbers so large that nobody has as many units of anything. A page can have the wallet know them as tokens.
 */
export function mayNameCollectible(amount: bigint, token: Asset | null): boolean {
  return (
    (token === null || token.decimals === 0) &&
    (amount < smallNumber || isEffectivelyUnlimitedAllowance(amount))
  );
}
