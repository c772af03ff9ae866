import type { EthTokenIntent } from './decode_eth_calldata';
import { isEffectivelyUnlimitedAllowance } from './is_effectively_unlimited_allowance';

/**
 * Orders say themselves that they sell a collectible. What has decimals isn't one, and they would take as much as its number says.
 * Where they could take any collectible, one of a contract that says "0" is enough.
 */
export function withTruePieces(order: EthTokenIntent): EthTokenIntent {
  if (order.kind !== 'tokenApprove' || !order.pieces) {
    return order;
  }
  const { decimals, pieces } = order;
  const { count: allowance, number } = pieces;
  if (isEffectivelyUnlimitedAllowance(allowance)) {
    return decimals === null || decimals === 0 ? { ...order, allowance, unlimited: true } : order;
  }
  return decimals === null ? { ...order, allowance, number, decimals: 0, unlimited: false } : order;
}
