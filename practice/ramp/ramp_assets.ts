import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import { SwapAsset } from '#/core/swaps/swap_asset';

const keys = {
  btc: 'BTC:BTC',
  eth: 'ETH:ETH',
  usdt: 'USDT:ETH',
  usdc: 'USDC:ETH',
  trx: 'TRX:TRX',
  usdt_trx: 'USDT:TRX',
  bch: 'BCH:BCH',
};

/** What MoonPay trades, by its own codes. */
export const rampAssets: ReadonlyMap<string, SwapAsset> = new Map(
  Object.entries(keys).flatMap(([code, key]) => {
    const asset = CuratedSwapAssets.byKey(key);
    return asset ? [[code, asset]] : [];
  }),
);

/** Money, as if it were a coin on a chain that nobody runs. */
export function moneyOf(code: string): SwapAsset {
  const ticker = code.toUpperCase();
  return new SwapAsset({ ticker, network: 'BANK', name: ticker, networkLabel: 'Bank', decimals: 2 });
}
