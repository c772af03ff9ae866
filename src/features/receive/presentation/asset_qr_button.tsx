/*
 * Draws the QR code of an asset as a button and opens the same code in full screen on a tap. The
 * data, the hero tag and the logo go to both views, so the two can't show different codes.
 */
import type { Asset } from '#/core/assets/asset';
import { QrHeroCard, type QrHeroCardProps } from '#/design_system/address/qr_hero_card';
import { showFullscreenQr } from '#/design_system/address/show_fullscreen_qr';
import { AssetLogo } from '#/design_system/assets/asset_logo';
import { ReceiveMessages } from '#/l10n/receive_messages';
import { useRouter } from '#/toolkit/navigation/use_router';

interface AssetQrButtonProps extends Pick<QrHeroCardProps, 'data' | 'size'> {
  readonly asset: Asset;
  /**
   * Marks the button as `data-hero` and is passed on to the full screen view, so both have the
   * same tag.
   */
  readonly heroTag: string;
  readonly viewKey: string;
}

/** The code of an asset. A tap enlarges it. */
export function AssetQrButton({ data, size, asset, heroTag, viewKey }: AssetQrButtonProps) {
  const router = useRouter();
  const centerLogo = <AssetLogo asset={asset} size={48.96} />;
  return (
    <button
      type="button"
      style={{ borderRadius: 32 }}
      aria-label={ReceiveMessages.enlargeQr}
      data-hero={heroTag}
      data-key={viewKey}
      onClick={() => void showFullscreenQr(router, { data, heroTag, centerLogo })}
    >
      <QrHeroCard data={data} size={size} centerLogo={centerLogo} />
    </button>
  );
}
