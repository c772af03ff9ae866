/*
 * Builds one Asset for the own coin of each chain when the module loads, and hands out that same
 * object at every call.
 */
import { type CoinName, CoinType } from '../coins/coin_type';
import { Asset } from './asset';
import { zanoAssetId } from './zano_asset_id';

const nativeAssets: Record<CoinName, Asset> = {
  zano: describe(CoinType.zano, zanoAssetId, 100_000_000n),
  monero: describe(CoinType.monero, 'monero:native'),
  bitcoin: describe(CoinType.bitcoin, 'bitcoin:native'),
  ethereum: describe(CoinType.ethereum, 'ethereum:native', 1_000_000_000_000n),
  zcash: describe(CoinType.zcash, 'zcash:native'),
  tron: describe(CoinType.tron, 'tron:native', 10_000n),
  bitcoinCash: describe(CoinType.bitcoinCash, 'bitcoincash:native'),
  solana: describe(CoinType.solana, 'solana:native', 10_000n),
};

/**
 * Without a limit only an incoming transfer of zero counts as dust. With tron's 10_000n an
 * incoming 9_999n does too, while 10_000n doesn't.
 */
function describe(coin: CoinType, id: string, dustAtomic = 0n): Asset {
  const { ticker, displayName, decimals, name: chain } = coin;
  return new Asset({ id, ticker, name: displayName, decimals, chain, dustAtomic });
}

/** The coin that a chain's fees are paid in. */
export function nativeAsset(coin: CoinType): Asset {
  return nativeAssets[coin.name];
}
