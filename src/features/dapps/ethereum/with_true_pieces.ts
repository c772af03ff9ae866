import type { TokenIntent } from '../tokens/token_intent';

/** Orders say themselves that they sell a collectible. What has decimals isn't one, and they would take as much as its number says. */
export function withTruePieces(order: TokenIntent): TokenIntent {
  if (order.kind !== 'tokenApprove' || !order.pieces || order.decimals !== null) {
    return order;
  }
  const { count: amount, number } = order.pieces;
  return { ...order, amount, number, decimals: 0, unlimited: false };
}
