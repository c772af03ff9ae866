/*
 * Lists the selectable assets in the order the state gives them, each with its spendable amount
 * and, where one is known, its value in dollars. A tap hands the asset to onPick; the mark of the
 * selected one follows the state.
 */
import { dollarTokenAssetId } from '#/config/deployment';
import type { Asset } from '#/core/assets/asset';
import { usdValueOf } from '#/core/assets/usd_value_of';
import { AmountFormatter } from '#/core/money/amount_formatter';
import { FiatFormatter } from '#/core/money/fiat_formatter';
import { AssetOption } from '#/design_system/assets/asset_option';
import type { SendState } from '../../send_state';
import styles from './sendable_asset_list.module.css';

interface SendableAssetListProps {
  /**
   * Just the four fields that are read, so a caller needs no complete state.
   */
  readonly state: Pick<SendState, 'asset' | 'balances' | 'selectableAssets' | 'usdPrices'>;
  readonly onPick: (asset: Asset) => void;
}

/** What the wallet can send, with how much of it there is. */
export function SendableAssetList({ state, onPick }: SendableAssetListProps) {
  const { balances, selectableAssets, usdPrices } = state;
  return (
    <div className={styles.list}>
      {selectableAssets.map((asset) => {
        // Only the unlocked part: of 5 tdUSD with 1 unlocked, the row shows 1, and its dollar
        // value is reckoned from that as well. An asset without a balance counts as 0 and is still
        // listed.
        const total = balances.get(asset.id)?.unlocked ?? 0n;
        // The dollar token is worth what it says.
        const dollars = asset.id === dollarTokenAssetId ? null : usdValueOf({ asset, total }, usdPrices);
        return (
          <AssetOption
            key={asset.id}
            asset={asset}
            logoSize={38}
            isSelected={asset.id === state.asset.id}
            viewKey={`send_asset_${asset.id}`}
            onTap={() => onPick(asset)}
          >
            <bdi className={styles.amount}>{AmountFormatter.format(total, asset, { group: true })}</bdi>
            {dollars !== null && <bdi className={styles.dollars}>{FiatFormatter.usd(dollars)}</bdi>}
          </AssetOption>
        );
      })}
    </div>
  );
}
