import type { Asset } from '#/core/assets/asset';
import { nativeAsset } from '#/core/assets/native_asset';
import type { CoinType } from '#/core/coins/coin_type';
import { AssetLogo } from '#/design_system/assets/asset_logo';
import { SendMessages } from '#/l10n/send_messages';
import styles from './send_asset_logo.module.css';

interface SendAssetLogoProps {
  readonly asset: Asset;
  readonly coin: CoinType;
  /** What lies behind the logo: the badge stands off by a ring of it. */
  readonly ringColor: string;
  readonly badgeKey?: string;
}

/** What is sent. A token carries the logo of its network, as the same one may live on several. */
export function SendAssetLogo({ asset, coin, ringColor, badgeKey }: SendAssetLogoProps) {
  const native = nativeAsset(coin);
  if (asset.id === native.id) {
    return <AssetLogo asset={asset} size={48} />;
  }
  return (
    <span
      className={styles.logo}
      style={{ '--ring': ringColor }}
      role="img"
      aria-label={SendMessages.sendNetworkBadge(asset.ticker, coin.displayName)}
    >
      <AssetLogo asset={asset} size={48} />
      <span className={styles.badge} data-key={badgeKey}>
        <AssetLogo asset={native} size={20} />
      </span>
    </span>
  );
}
