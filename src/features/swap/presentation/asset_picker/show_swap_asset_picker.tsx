/*
 * Opens a sheet in which the user picks the asset for one side of a swap, and resolves with the
 * asset tapped. The state is read once, when the sheet is opened, to build the list and its rows.
 * A tap closes the route with the asset; the caller has to apply it, as nothing here changes the
 * swap.
 */
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { swapFormattingAsset } from '#/core/swaps/swap_formatting_asset';
import { SwapAssetLogo } from '#/design_system/assets/swap_asset_logo';
import { SwapAssetRow } from '#/design_system/assets/swap_asset_row';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import type { StateHolder } from '#/toolkit/bloc';
import type { Route } from '#/toolkit/navigation/route';
import type { Router } from '#/toolkit/navigation/router';
import { showSwapSheet } from '../parts/show_swap_sheet';
import type { UnifiedSwapState } from '../unified_swap_state';
import { SwapAssetPicker } from './swap_asset_picker';
import { SwapPickerAssets } from './swap_picker_assets';

/** For one side of the swap. Resolves with null when nothing is chosen. */
export function showSwapAssetPicker(
  router: Router,
  swap: StateHolder<UnifiedSwapState>,
  isFrom: boolean,
): Promise<SwapAsset | null> {
  const { catalogue, coin, from, to, unlockedBalances } = swap.state;
  // For the sending side `from` is marked as selected and `to` is the opposite; for the receiving
  // side they trade places.
  const [selected, opposite] = isFrom ? [from, to] : [to, from];
  const assets = new SwapPickerAssets({ coin, opposite, catalogue });
  const options = { title: SwapFormMessages.selectAsset, holder: swap, isTall: true };
  return showSwapSheet(router, options, (route: Route<SwapAsset>) => {
    const buildRow = (asset: SwapAsset) => {
      // Balances are looked up by the id of this formatting asset, not by `asset.key`; an asset
      // without an entry gets an undefined balance.
      const own = swapFormattingAsset(asset);
      return (
        <SwapAssetRow
          assetKey={asset.key}
          asset={own}
          logo={<SwapAssetLogo asset={asset} size={34} />}
          network={asset.networkLabel}
          selected={asset.key === selected.key}
          balance={unlockedBalances.get(own.id)}
          onTap={() => route.close(asset)}
        />
      );
    };
    return <SwapAssetPicker assets={assets} buildRow={buildRow} />;
  });
}
