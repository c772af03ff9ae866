/*
 * Finds the way through the bridge for a pair and puts the pair into the words that an estimate is
 * asked with. The ways are tried in a fixed order, and the first that fits wins: coin deposit,
 * coin payout, contract deposit, token payout. Just the last one is awaited, because it may have
 * to read the bridge's list of tokens.
 */
import type { BridgeCoin } from '../../../domain/bridge/bridge_coin';
import type { BridgeDepositRoute } from '../../../domain/bridge/bridge_deposit_route';
import type { TindralDollarBridgeDestination } from '../../../domain/bridge/payout_destinations';
import { TindralDollarBridge } from '../../../domain/bridge/tindral_dollar_bridge';
import type { SwapSides } from '../../../domain/swap_sides';
import type { BridgeReads, BridgeWords } from './bridge_reads';

/**
 * A way through the bridge:
 * - "coinDeposit", "coinPayout": by an address of the coin's own chain
 * - "deposit": the wallet pays into the bridge's contracts
 * - "payout": into a token
 */
export type BridgeSwap = {
  readonly words: BridgeWords;
} & (
  | { readonly kind: 'coinDeposit' | 'coinPayout'; readonly coin: BridgeCoin }
  | { readonly kind: 'deposit'; readonly route: BridgeDepositRoute }
  | { readonly kind: 'payout'; readonly destination: TindralDollarBridgeDestination }
);

/** Null: the bridge doesn't swap these two. */
export async function bridgeSwapOf(reads: BridgeReads, { from, to }: SwapSides): Promise<BridgeSwap | null> {
  const deposited = TindralDollarBridge.coinDepositFor(from, to);
  if (deposited) {
    const words = onZano(deposited.symbol, deposited.chain, null);
    return { kind: 'coinDeposit', coin: deposited, words };
  }
  // Shared by both ways that start on Zano. Their estimates are asked with our share counted, so
  // nothing is taken off the answer later.
  const offZano = {
    inputAsset: TindralDollarBridge.isZanoSale(from) ? 'ZANO' : 'TDUSD',
    inputNetwork: 'ZANO',
    countsShare: true,
  };
  const coin = TindralDollarBridge.coinPayoutFor(from, to);
  if (coin) {
    const words = { ...offZano, outputNetwork: coin.chain, outputAsset: coin.symbol };
    return { kind: 'coinPayout', coin, words };
  }
  const route = TindralDollarBridge.depositRouteFor(from, to);
  if (route) {
    const words = onZano(route.symbol, route.chain, TindralDollarBridge.payoutAssetFor(to));
    return { kind: 'deposit', route, words };
  }
  const destination = await reads.destinationFor(from, to);
  if (!destination) {
    return null;
  }
  const { chain, symbol } = destination;
  // For TRON the asset stays null, and BridgeReads.estimate then leaves the field out of the
  // request.
  const words = { ...offZano, outputNetwork: chain, outputAsset: chain === 'TRON' ? null : symbol };
  return { kind: 'payout', destination, words };
}

/**
 * The share isn't counted in these estimates. For contract deposits, FloatingQuotes takes it off
 * the answer itself.
 */
function onZano(inputAsset: string, inputNetwork: string, outputAsset: string | null): BridgeWords {
  return { inputAsset, inputNetwork, outputNetwork: 'ZANO', outputAsset, countsShare: false };
}
