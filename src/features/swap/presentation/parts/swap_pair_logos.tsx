import type { SwapAsset } from '#/core/swaps/swap_asset';
import { SwapAssetLogo } from '#/design_system/assets/swap_asset_logo';
import { SwapHorizontalIcon } from '#/design_system/icons/icons';
import styles from './swap_pair_logos.module.css';

interface SwapPairLogosProps {
  /** Null: an asset that the app no longer knows. */
  readonly from: SwapAsset | null;
  readonly to: SwapAsset | null;
}

/** What a swap turns into what: the second logo lies over the first. */
export function SwapPairLogos({ from, to }: SwapPairLogosProps) {
  return (
    <span className={styles.logos}>
      {from && <SwapAssetLogo asset={from} size={32} />}
      {to && (
        <span className={styles.second}>
          <SwapAssetLogo asset={to} size={32} />
        </span>
      )}
      {!from && !to && <SwapHorizontalIcon size={26} className={styles.unknown} />}
    </span>
  );
}
