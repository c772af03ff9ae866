/*
 * Shows the asset list in the gallery with sample balances and 200 made-up tokens, enough to try
 * long lists, long names and shrinking amounts. Search works on local state, while switching,
 * adding and going back do nothing.
 */
import { useState } from 'react';
import { chainCapabilities } from '#/config/chain_capabilities';
import { Asset } from '#/core/assets/asset';
import { AssetBalance } from '#/core/assets/asset_balance';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { sampleHomeState } from '../../testing/sample_home_state';
import { ManageAssetsState } from './manage_assets_state';
import { ManageAssetsView } from './manage_assets_view';

const nothing = () => {};

/** Opened from the home of chains with tokens only. */
export default function ManageAssetsGallery({ coin }: GalleryPageProps) {
  const [state, setState] = useState(() => {
    const { balances, enabledAssetIds } = sampleHomeState(coin);
    const total = 1_234_567_890_123_456_789_012n;
    const tokens = Array.from({ length: 200 }, (_, index) => {
      // The remainder by three picks the name: 0 gives "Token 0", 1 the long one, 2 "Dao 2", 3
      // "Token 3".
      const names = [`Token ${index}`, 'Wrapped liquid staked Euro of the Second Series', `Dao ${index}`];
      const name = names[index % names.length] ?? '';
      const asset = new Asset({ id: `${index}`, ticker: `T${index}`, name, decimals: 6, chain: coin.name });
      // Each token holds about a seventh of the one before. Integer division leaves 6 units at
      // index 24 and 0 from index 25 on, so zero balances are shown too.
      return new AssetBalance({ asset, total: total / 7n ** BigInt(index), unlocked: 0n });
    });
    const assets = [...balances.values(), ...tokens];
    return ManageAssetsState.initial.copyWith({ status: 'loaded', assets, enabledAssetIds });
  });
  return (
    <ManageAssetsView
      state={state}
      onSearch={(query) => setState(state.copyWith({ query }))}
      onToggle={nothing}
      onAddToken={chainCapabilities[coin.name].contractTokens ? nothing : undefined}
      onBack={nothing}
    />
  );
}
