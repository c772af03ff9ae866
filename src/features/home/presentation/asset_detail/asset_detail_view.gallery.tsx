/*
 * Shows a whole asset page from a fixed state, without a cubit, wallet or route.
 */
import { nativeAsset } from '#/core/assets/native_asset';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { AssetDetailState } from './asset_detail_cubit';
import { AssetDetailView } from './asset_detail_view';

const press = () => {};
const actions = { onSend: press, onReceive: press, onSwap: press, onBuy: press };

export default function AssetDetailGallery({ coin }: GalleryPageProps) {
  const asset = nativeAsset(coin);
  // Comes to 123,456.78 whole coins for any number of decimals from two up; below that, the
  // negative exponent would throw.
  const total = 12_345_678n * 10n ** BigInt(asset.decimals - 2);
  return (
    <AssetDetailView
      state={new AssetDetailState({ asset, total, usdValue: 3_872_839.19 })}
      actions={actions}
      onBack={press}
    />
  );
}
