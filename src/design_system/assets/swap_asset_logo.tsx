import { logoAssetOf } from '#/core/assets/asset_logo';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { swapFormattingAsset } from '#/core/swaps/swap_formatting_asset';
import { RoundLogo } from './round_logo';

interface SwapAssetLogoProps {
  readonly asset: SwapAsset;
  readonly size: number;
}

/** The app's own picture, else the one that the swap services name, else the first letter of the ticker. */
export function SwapAssetLogo({ asset, size }: SwapAssetLogoProps) {
  return (
    <RoundLogo
      logoAsset={logoAssetOf(swapFormattingAsset(asset)) ?? asset.logoAsset}
      logoUrl={asset.iconUrl}
      ticker={asset.displayTicker}
      size={size}
    />
  );
}
