/*
 * Draws one asset of the list with its logo, name, total balance and a switch. It keeps no state:
 * the switch shows the value it is given and hands a change to the caller.
 */
import type { AssetBalance } from '#/core/assets/asset_balance';
import { AssetLogo } from '#/design_system/assets/asset_logo';
import { GradientToggle } from '#/design_system/controls/gradient_toggle';
import { AmountText } from '#/design_system/figures/amount_text';
import styles from './manage_asset_row.module.css';

interface ManageAssetRowProps {
  readonly balance: AssetBalance;
  /** The home shows it. */
  readonly isEnabled: boolean;
  /** Left out: the home always shows it. */
  readonly onChanged?: (isEnabled: boolean) => void;
}

export function ManageAssetRow({ balance, isEnabled, onChanged }: ManageAssetRowProps) {
  const { asset, total } = balance;
  // The name is in a `bdi`, so one that runs right to left doesn't reorder the text around it. The
  // asset's id is part of both keys, which tells rows with equal names apart.
  return (
    <div className={styles.row} data-key={`manage_asset_${asset.id}`}>
      <span className={styles.logo}>
        <AssetLogo asset={asset} size={40} />
      </span>
      <div className={styles.texts}>
        <bdi className={styles.name}>{asset.name}</bdi>
        <AmountText amount={total} asset={asset} suffix={` ${asset.ticker}`} className={styles.balance} />
      </div>
      <GradientToggle
        value={isEnabled}
        onChanged={onChanged}
        semanticLabel={asset.name}
        viewKey={`manage_asset_switch_${asset.id}`}
      />
    </div>
  );
}
