/*
 * Shows an asset's logo and ticker, as a button when there is a handler and as a plain label
 * otherwise.
 */
import type { Asset } from '#/core/assets/asset';
import { AssetLogo } from '#/design_system/assets/asset_logo';
import { ChevronDownIcon } from '#/design_system/icons/icons';
import styles from './ramp_asset_pill.module.css';

interface RampAssetPillProps {
  readonly asset: Asset;
  /** Left out: there is no other one. */
  readonly onTap?: () => void;
}

/** What is bought or sold, and the way to another asset. */
export function RampAssetPill({ asset, onTap }: RampAssetPillProps) {
  // Built once for both forms, so they differ only in the wrapper and the chevron.
  const content = (
    <>
      <AssetLogo asset={asset} size={26} />
      <bdi className={styles.ticker}>{asset.ticker}</bdi>
    </>
  );
  // A span can't be focused and isn't announced as a button, which fits an asset without
  // alternatives.
  if (!onTap) {
    return (
      <span className={styles.pill} data-fixed data-key="ramp_asset_pill">
        {content}
      </span>
    );
  }
  return (
    <button
      type="button"
      className={styles.pill}
      aria-label={asset.ticker}
      aria-haspopup="dialog"
      data-key="ramp_asset_pill"
      data-ripple
      onClick={onTap}
    >
      {content}
      <ChevronDownIcon size={18} className={styles.chevron} />
    </button>
  );
}
