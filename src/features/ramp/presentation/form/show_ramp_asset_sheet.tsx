/*
 * Lets the user pick one of the offered assets in a sheet. The sheet takes its lists from the
 * bloc, RampAssets draws them with balances, and a tap closes the route with the asset, which
 * becomes the result of the promise. The bloc's selection isn't changed here; that is left to the
 * caller.
 */
import type { Asset } from '#/core/assets/asset';
import type { AssetBalance } from '#/core/assets/asset_balance';
import { AmountFormatter } from '#/core/money/amount_formatter';
import { AssetOption } from '#/design_system/assets/asset_option';
import { SendSheetShell } from '#/design_system/payment/send_sheet_shell';
import { RampMessages } from '#/l10n/ramp_messages';
import type { Router } from '#/toolkit/navigation/router';
import { useCloseWith } from '#/toolkit/navigation/use_close_with';
import { useRoute } from '#/toolkit/navigation/use_route';
import { showSheet } from '#/toolkit/overlays/show_sheet';
import type { RampBloc } from '../state/ramp_bloc';
import styles from './show_ramp_asset_sheet.module.css';

/** Resolves with null when nothing is chosen. */
export function showRampAssetSheet(router: Router, ramp: RampBloc): Promise<Asset | null> {
  return showSheet<Asset>(router, () => <RampAssetSheet ramp={ramp} />, {
    label: RampMessages.chooseAsset,
    transparent: true,
  });
}

function RampAssetSheet({ ramp }: { ramp: RampBloc }) {
  const route = useRoute();
  useCloseWith(ramp);
  // Read straight from the bloc without subscribing, so a later change of balances or offers
  // doesn't by itself redraw the open sheet.
  const { balances, offeredAssets, selected } = ramp.state;
  return (
    <RampAssets
      assets={offeredAssets}
      balances={balances}
      selectedId={selected?.id ?? null}
      onPick={(asset) => route.close(asset)}
    />
  );
}

interface RampAssetsProps {
  readonly assets: readonly Asset[];
  readonly balances: ReadonlyMap<string, AssetBalance>;
  /**
   * Null marks no row, as no asset id equals it.
   */
  readonly selectedId: string | null;
  readonly onPick: (asset: Asset) => void;
}

/** What MoonPay trades, and how much of it the wallet has. */
export function RampAssets({ assets, balances, selectedId, onPick }: RampAssetsProps) {
  // Each row shows the unlocked part of the balance alone. An asset missing from the map counts as
  // 0n, so it stays on the list with a zero amount.
  return (
    <SendSheetShell title={RampMessages.chooseAsset}>
      <ul className={styles.list}>
        {assets.map((asset) => (
          <li key={asset.id}>
            <AssetOption
              asset={asset}
              logoSize={32}
              isSelected={asset.id === selectedId}
              viewKey={`ramp_asset_${asset.id}`}
              onTap={() => onPick(asset)}
            >
              <span className={styles.balance}>
                {AmountFormatter.format(balances.get(asset.id)?.unlocked ?? 0n, asset, { group: true })}
              </span>
            </AssetOption>
          </li>
        ))}
      </ul>
    </SendSheetShell>
  );
}
