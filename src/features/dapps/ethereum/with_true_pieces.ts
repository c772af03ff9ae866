import { isEffectivelyUnlimitedAllowance } from '../tokens/is_effectively_unlimited_allowance';
import type { TokenIntent } from '../tokens/token_intent';
import { withOwnNumber } from '../tokens/with_doubts';

/**
 * Orders say themselves that they sell a collectible. What has decimals isn't one, and they would take as much as its number says.
 * Where they could take any collectible, one of a contract that says "0" is enough.
 */
export function withTruePieces(order: TokenIntent): TokenIntent {
  if (order.kind !== 'tokenApprove' || !order.pieces) {
    return withOwnNumber(order);
  }
  const { decimals, pieces } = order;
  const { count: amount, number } = pieces;
  if (isEffectivelyUnlimitedAllowance(amount)) {
    return decimals === null || decimals === 0 ? { ...order, amount, unlimited: true } : order;
  }
  return decimals === null ? { ...order, amount, number, decimals: 0, unlimited: false } : order;
}
