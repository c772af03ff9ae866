/*
 * Draws an asset as a single button with its logo, its ticker and, on request, its network. The
 * caller decides on the network, because the pill sees one asset and can't tell whether another
 * shares the ticker. Ticker and network are isolated from each other, so that the writing
 * direction of one doesn't disturb the other.
 */
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { SwapAssetLogo } from '#/design_system/assets/swap_asset_logo';
import { ChevronDownIcon } from '#/design_system/icons/icons';
import styles from './swap_asset_pill.module.css';

interface SwapAssetPillProps {
  readonly asset: SwapAsset;
  /** Others have the same ticker. */
  readonly showNetwork: boolean;
  readonly onTap: () => void;
  readonly viewKey?: string;
}

/** One side of a swap, and the way to another asset. */
export function SwapAssetPill({ asset, showNetwork, onTap, viewKey }: SwapAssetPillProps) {
  const { displayTicker, networkLabel } = asset;
  return (
    <button
      type="button"
      className={styles.pill}
      aria-haspopup="dialog"
      data-key={viewKey}
      data-ripple
      onClick={onTap}
    >
      <SwapAssetLogo asset={asset} size={26} />
      <span className={styles.names}>
        <bdi className={styles.ticker}>{displayTicker}</bdi>{' '}
        {showNetwork && <bdi className={styles.network}>{networkLabel}</bdi>}
      </span>
      <ChevronDownIcon size={18} className={styles.chevron} />
    </button>
  );
}
