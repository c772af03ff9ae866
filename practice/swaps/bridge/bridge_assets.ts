/*
 * Ties the names and contracts that the bridge uses to the app's curated assets, whose keys read
 * "symbol:network". The token lists are built once, when the module loads, from the app's own
 * destinations and deposit routes. The two lookups go from the bridge's words back to an asset,
 * and both end in the same curated list.
 */
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { BridgeCoin } from '#/features/swap/domain/bridge/bridge_coin';
import { builtInDestinations } from '#/features/swap/domain/bridge/payout_destinations';
import { TindralDollarBridge } from '#/features/swap/domain/bridge/tindral_dollar_bridge';
import type { WireDepositToken, WirePayoutToken } from './bridge_answers';

const networks: Readonly<Record<string, string>> = { ZANO: 'ZANO', ETHEREUM: 'ETH', TRON: 'TRX' };
const known = (key: string) => CuratedSwapAssets.byKey(key);

export const payoutTokens: readonly WirePayoutToken[] = [...builtInDestinations.values()]
  .filter(({ chain }) => chain === 'ETHEREUM')
  .map(({ address, decimals, symbol }) => ({ symbol, address, decimals }));

/**
 * A key without a curated asset or a deposit route yields an empty list, so flatMap drops it.
 */
export const depositTokens: readonly WireDepositToken[] = ['USDC:ETH', 'USDT:ETH', 'ETH:ETH'].flatMap(
  (key) => {
    const asset = known(key);
    return (asset && TindralDollarBridge.depositRouteOf(asset)) ?? [];
  },
);

/** By the bridge's names. Null: it doesn't know it. */
export function bridgeAsset(symbol: string, network: string): SwapAsset | null {
  const coin = BridgeCoin.forChain(network);
  return known(`${symbol}:${coin?.symbol ?? networks[network]}`);
}

/** What a route pays out: a token by its contract, or a coin by its ticker. */
export function payoutAsset(network: string, wanted: string): SwapAsset | null {
  const coin = BridgeCoin.forChain(network);
  const token = [...builtInDestinations].find(
    ([, { address, chain }]) => chain === network && address.toLowerCase() === wanted.toLowerCase(),
  );
  // A coin's ticker must match to the letter, while a contract matches in any case.
  return known(coin?.symbol === wanted ? coin.assetKey : (token?.[0] ?? ''));
}
