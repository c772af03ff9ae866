import { useEffect, useRef, useState } from 'react';
import type { Asset } from '#/core/assets/asset';
import type { AssetBalance } from '#/core/assets/asset_balance';
import { AssetMessages } from '#/l10n/asset_messages';
import type { Route } from '#/toolkit/navigation/route';
import { useRouter } from '#/toolkit/navigation/use_router';
import { MenuView } from '#/toolkit/overlays/menu_view';
import { ChevronDownIcon } from '../icons/icons';
import { tint } from '../theme/tint';
import styles from './asset_dropdown_picker.module.css';
import { AssetLogo } from './asset_logo';
import { AssetMenuItems } from './asset_menu_items';
import { AssetNames } from './asset_names';

interface AssetDropdownPickerProps {
  /** In the order of the menu. */
  readonly assets: readonly Asset[];
  readonly selected: Asset;
  /** Also called when the asset that is selected already is chosen again. */
  readonly onChanged: (asset: Asset) => void;
  /** By asset id. An asset without an entry shows no amount. */
  readonly balances?: ReadonlyMap<string, AssetBalance>;
  readonly viewKey?: string;
  readonly itemKey?: (asset: Asset) => string;
}

const fill = { '--fill': tint(0xff14151f) };

/** Shows the chosen asset; a tap opens a menu of all of them. */
export function AssetDropdownPicker({
  assets,
  selected,
  onChanged,
  balances,
  viewKey = 'asset_picker',
  itemKey,
}: AssetDropdownPickerProps) {
  const router = useRouter();
  const menu = useRef<Route<Asset>>(null);
  const [isOpen, setIsOpen] = useState(false);
  // The menu lies in a layer of its own, which would outlive the picker.
  useEffect(() => () => menu.current?.close(), []);

  const open = async (trigger: Element) => {
    menu.current = router.present<Asset>({
      kind: 'overlay',
      name: AssetMessages.chooseAsset,
      build: (route) => (
        <MenuView anchor={trigger} label={AssetMessages.chooseAsset}>
          <AssetMenuItems
            assets={assets}
            selected={selected}
            balances={balances}
            itemKey={itemKey}
            onChosen={(asset) => route.close(asset)}
          />
        </MenuView>
      ),
    });
    setIsOpen(true);
    const chosen = await menu.current.result;
    setIsOpen(false);
    if (chosen) {
      onChanged(chosen);
    }
  };

  return (
    <button
      type="button"
      className={styles.trigger}
      style={fill}
      aria-haspopup="menu"
      aria-expanded={isOpen}
      data-ripple
      data-key={viewKey}
      onClick={({ currentTarget }) => void open(currentTarget)}
    >
      <AssetLogo asset={selected} size={36} />
      <AssetNames asset={selected} className={styles.names} />
      <ChevronDownIcon size={22} className={styles.chevron} />
    </button>
  );
}
