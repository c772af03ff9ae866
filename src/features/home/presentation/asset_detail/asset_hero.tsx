import type { Asset } from '#/core/assets/asset';
import { FiatFormatter } from '#/core/money/fiat_formatter';
import { AssetLogo } from '#/design_system/assets/asset_logo';
import { AmountText } from '#/design_system/figures/amount_text';
import { MoreHorizontalIcon } from '#/design_system/icons/icons';
import { ScaleDown } from '#/design_system/layout/scale_down';
import { PushScreenHeader } from '#/design_system/surfaces/push_screen_header';
import { HeroSurface } from '#/design_system/theme/hero_surface';
import styles from './asset_hero.module.css';

interface AssetHeroProps {
  readonly asset: Asset;
  /** In atomic units; null while nobody knows. */
  readonly total: bigint | null;
  /** In dollars; null without a price. */
  readonly usdValue: number | null;
  /** Left out: there is no page to go back to. */
  readonly onBack?: () => void;
}

/** Round pictures that reach into the corners of the avatar. */
const logoSize = 74;

/** The coloured top of an asset's page. */
export function AssetHero({ asset, total, usdValue, onBack }: AssetHeroProps) {
  return (
    <HeroSurface className={styles.hero}>
      <PushScreenHeader
        title={asset.name || asset.ticker}
        onBack={onBack}
        trailing={
          <span className={styles.more} aria-hidden="true">
            <MoreHorizontalIcon size={22} />
          </span>
        }
      />
      <div className={styles.avatar}>
        <div className={styles.picture}>
          <AssetLogo asset={asset} size={logoSize} />
        </div>
      </div>
      <div className={styles.balance} data-key="asset_detail_balance">
        {usdValue !== null && (
          <p className={styles.value}>
            <ScaleDown>{FiatFormatter.usd(usdValue)}</ScaleDown>
          </p>
        )}
        {total === null ? (
          <p className={styles.onlyAmount}>—</p>
        ) : (
          <AmountText
            amount={total}
            asset={asset}
            suffix={` ${asset.ticker}`}
            autoShrink
            className={usdValue === null ? styles.onlyAmount : styles.amount}
          />
        )}
      </div>
    </HeroSurface>
  );
}
