import type { Asset } from '#/core/assets/asset';
import { QrHeroCard } from '#/design_system/address/qr_hero_card';
import { showFullscreenQr } from '#/design_system/address/show_fullscreen_qr';
import { AssetLogo } from '#/design_system/assets/asset_logo';
import { ReceiveMessages } from '#/l10n/receive_messages';
import { useRouter } from '#/toolkit/navigation/use_router';
import styles from './receive_qr_card.module.css';

interface ReceiveQrCardProps {
  readonly data: string;
  readonly asset: Asset;
  /** What the code asks for; null when it says no more than the address. */
  readonly caption: string | null;
}

const heroTag = 'receive-qr';

export function ReceiveQrCard({ data, asset, caption }: ReceiveQrCardProps) {
  const router = useRouter();
  const centerLogo = <AssetLogo asset={asset} size={48.96} />;
  return (
    <figure className={styles.figure}>
      <button
        type="button"
        className={styles.code}
        aria-label={ReceiveMessages.enlargeQr}
        data-hero={heroTag}
        data-key="receive_qr"
        onClick={() => void showFullscreenQr(router, { data, heroTag, centerLogo })}
      >
        <QrHeroCard data={data} size="clamp(176px, 64cqw, 260px)" centerLogo={centerLogo} />
      </button>
      <figcaption className={styles.caption} data-key="receive_qr_caption">
        {caption ?? ReceiveMessages.tapToEnlarge}
      </figcaption>
    </figure>
  );
}
