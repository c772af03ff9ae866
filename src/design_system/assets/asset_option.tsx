import type { ReactNode } from 'react';
import type { Asset } from '#/core/assets/asset';
import { AssetLogo } from './asset_logo';
import styles from './asset_option.module.css';

interface AssetOptionProps {
  readonly asset: Asset;
  /** Takes the place of the asset's own. */
  readonly logo?: ReactNode;
  readonly logoSize: number;
  readonly isSelected: boolean;
  readonly viewKey: string;
  readonly onTap: () => void;
  /** What is known of it, one below the other at the end of the row. */
  readonly children: ReactNode;
}

/** One asset in a list from which the user chooses. */
export function AssetOption({
  asset,
  logo,
  logoSize,
  isSelected,
  viewKey,
  onTap,
  children,
}: AssetOptionProps) {
  return (
    <button
      type="button"
      className={styles.option}
      aria-pressed={isSelected}
      data-ripple
      data-key={viewKey}
      onClick={onTap}
    >
      {logo ?? <AssetLogo asset={asset} size={logoSize} />}
      <span className={styles.texts}>
        <span className={styles.names}>
          <span className={styles.ticker} dir="auto">
            {asset.ticker}
          </span>
          {asset.name && (
            <span className={styles.name} dir="auto">
              {asset.name}
            </span>
          )}
        </span>
        <span className={styles.end}>{children}</span>
      </span>
    </button>
  );
}
