import type { Asset } from '#/core/assets/asset';
import { logoAssetOf, logoUrlOf } from '#/core/assets/asset_logo';
import { RoundLogo } from './round_logo';

interface AssetLogoProps {
  readonly asset: Asset;
  readonly size: number;
}

/** The round logo of a coin or token, or the first letter of its ticker. */
export function AssetLogo({ asset, size }: AssetLogoProps) {
  return (
    <RoundLogo logoAsset={logoAssetOf(asset)} logoUrl={logoUrlOf(asset)} ticker={asset.ticker} size={size} />
  );
}
