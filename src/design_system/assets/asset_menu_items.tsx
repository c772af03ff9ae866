/*
 * Draws one radio-like menu row for each asset, in the order given, with logo, names, an optional
 * amount and a check mark. It holds no state: a tap hands the asset to onChosen, through which
 * AssetDropdownPicker closes the menu's route.
 */
import type { Asset } from '#/core/assets/asset';
import type { AssetBalance } from '#/core/assets/asset_balance';
import { AmountFormatter } from '#/core/money/amount_formatter';
import { CheckIcon } from '../icons/icons';
import { ScaleDown } from '../layout/scale_down';
import { tint } from '../theme/tint';
import { AssetLogo } from './asset_logo';
import styles from './asset_menu_items.module.css';
import { AssetNames } from './asset_names';

interface AssetMenuItemsProps {
  readonly assets: readonly Asset[];
  readonly selected: Asset;
  /**
   * Required though it may be undefined, so a caller has to decide about amounts explicitly.
   */
  readonly balances: ReadonlyMap<string, AssetBalance> | undefined;
  readonly itemKey?: (asset: Asset) => string;
  /**
   * Called for the selected asset too; no row is disabled.
   */
  readonly onChosen: (asset: Asset) => void;
}

/**
 * Stands in when itemKey is undefined, which is also what the picker passes on if it got none.
 */
const keyOf = ({ id }: Asset) => `asset_picker_${id}`;
const fill = { '--fill': tint(0xff191b26) };

/** What the menu of the asset picker holds. */
export function AssetMenuItems({
  assets,
  selected,
  balances,
  itemKey = keyOf,
  onChosen,
}: AssetMenuItemsProps) {
  return (
    <div className={styles.items} style={fill}>
      {assets.map((asset) => {
        // Compared by id, so another object for the same asset still gets the check mark.
        const isSelected = asset.id === selected.id;
        // Without a map or an entry the row has no amount. A balance of zero is still an entry, so
        // its amount is shown.
        const balance = balances?.get(asset.id);
        return (
          <button
            key={asset.id}
            type="button"
            className={styles.item}
            role="menuitemradio"
            aria-checked={isSelected}
            data-ripple
            data-key={itemKey(asset)}
            onClick={() => onChosen(asset)}
          >
            <AssetLogo asset={asset} size={34} />
            <span className={styles.texts}>
              <AssetNames asset={asset} className={styles.names} />
              {balance && (
                <span className={styles.balance}>
                  <ScaleDown>{AmountFormatter.format(balance.unlocked, asset, { group: true })}</ScaleDown>
                </span>
              )}
            </span>
            <span className={styles.check}>{isSelected && <CheckIcon size={20} strokeWidth={2.4} />}</span>
          </button>
        );
      })}
    </div>
  );
}
