import type { EthTokenIntent } from './decode_eth_calldata';
import { isEffectivelyUnlimitedAllowance } from './is_effectively_unlimited_allowance';

/** Orders say themselves that they sell a collectible. What has decimals isn't one, and they would take as much as its number says. */
export function withTruePieces(order: EthTokenIntent): EthTokenIntent {
  if (order.kind !== 'tokenApprove' || !order.pieces || order.decimals !== null) {
    return order;
  }
  const { count: allowance, number } = order.pieces;
  return isEffectivelyUnlimitedAllowance(allowance)
    ? { ...order, allowance, unlimited: true }
    : { ...order, allowance, number, decimals: 0, unlimited: false };
}
