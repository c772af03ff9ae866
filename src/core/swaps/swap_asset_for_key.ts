import { CuratedSwapAssets } from './curated_swap_assets';
import { SwapAsset } from './swap_asset';

/** Providers don't say how many places an asset has. No wallet of ours holds these, so 18 are enough for all. */
export const catalogueDecimals = 18;

/** The asset of a stored swap, also one that only the providers' catalogue has. Null: the text is no key. */
export function swapAssetForKey(key: string): SwapAsset | null {
  const [ticker = '', network = ''] = key.toUpperCase().split(':');
  const isKey = ticker !== '' && network !== '';
  return (
    CuratedSwapAssets.byKey(key) ??
    (isKey
      ? new SwapAsset({
          ticker,
          network,
          name: ticker,
          networkLabel: network,
          decimals: catalogueDecimals,
          crossChain: true,
        })
      : null)
  );
}
