import type { Asset } from '#/core/assets/asset';
import styles from './asset_names.module.css';

/** The ticker over the name, each on one line. `--ticker-font` says how large; the place around it is the parent's. */
export function AssetNames({ asset, className }: { asset: Asset; className: string | undefined }) {
  return (
    <span className={`${styles.names} ${className}`}>
      <span className={styles.ticker} dir="auto">
        {asset.ticker}
      </span>
      <span className={styles.name} dir="auto">
        {asset.name}
      </span>
    </span>
  );
}
