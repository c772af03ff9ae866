/*
 * Shows the list of asset cards in four samples. The abilities of the coin decide what they offer:
 * moving rows takes several assets, the manage button several assets or shielded pools. A new
 * order is written to the home state, from which the first three samples take their balances.
 */
import { useState } from 'react';
import { chainCapabilities } from '#/config/chain_capabilities';
import { Asset } from '#/core/assets/asset';
import { AssetBalance } from '#/core/assets/asset_balance';
import { nativeAsset } from '#/core/assets/native_asset';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { initSampleAssets } from '#/features/history/testing/sample_activity';
import { sampleHomeState } from '../../testing/sample_home_state';
import { AssetCardList } from './asset_card_list';

initSampleAssets();
const nothing = () => {};
const noPrices = new Map();

export default function AssetCardListGallery({ coin }: GalleryPageProps) {
  const { multiAsset, shieldedPools } = chainCapabilities[coin.name];
  // Passed as a function so that the sample state is built at mount and not on each render. A new
  // coin alone does not build it again.
  const [state, setState] = useState(() => sampleHomeState(coin));
  const { usdPrices: prices, whitelistedAssets: balances } = state;
  const card = {
    balances,
    prices,
    hidden: false,
    onManage: multiAsset || shieldedPools ? nothing : undefined,
    manageLabel: shieldedPools ? 'Balance by pool' : undefined,
    onReorder: multiAsset
      ? (assetOrder: readonly string[]) => setState(state.copyWith({ assetOrder }))
      : undefined,
  };
  const native = nativeAsset(coin);
  // The name doubles as the id, so these tokens need different names: the prices of the last
  // sample are keyed by id.
  const token = (ticker: string, name: string, total: bigint) => {
    const asset = new Asset({ id: name, ticker, name, decimals: 6, chain: coin.name });
    return new AssetBalance({ asset, total, unlocked: total });
  };
  // With 12 decimals the first reads 21,000,000.123456789. The tokens have six, so theirs are
  // 1,234,567,890.123456 and 0.000005.
  const long = [
    new AssetBalance({ asset: native, total: 21_000_000_123_456_789n * 1000n, unlocked: 0n }),
    token('wstEURO', 'Wrapped liquid staked Euro of the Second Series', 1_234_567_890_123_456n),
    token('', 'A token without a ticker', 5n),
  ];
  return (
    <Samples>
      <Sample title="Held: a row can be moved where there are tokens">
        <AssetCardList {...card} />
      </Sample>
      <Sample title="Hidden">
        <AssetCardList {...card} hidden />
      </Sample>
      <Sample title="Without prices, while the wallet opens">
        <AssetCardList {...card} prices={noPrices} onManage={undefined} onReorder={undefined} />
      </Sample>
      <Sample title="At its longest">
        <AssetCardList
          {...card}
          balances={long}
          prices={new Map(long.map(({ asset }) => [asset.id, 1.0001]))}
        />
      </Sample>
    </Samples>
  );
}
