/*
 * Shows a QR code with a line of text below it. It holds no state: the data and the caption come
 * ready from the parent.
 */
import type { Asset } from '#/core/assets/asset';
import { ReceiveMessages } from '#/l10n/receive_messages';
import { AssetQrButton } from './asset_qr_button';
import styles from './receive_qr_card.module.css';

interface ReceiveQrCardProps {
  /**
   * The bare address, or a payment URI once an amount or a memo is asked for.
   */
  readonly data: string;
  readonly asset: Asset;
  /** What the code asks for; null when it says no more than the address. */
  readonly caption: string | null;
}

export function ReceiveQrCard({ data, asset, caption }: ReceiveQrCardProps) {
  return (
    <figure className={styles.figure}>
      <AssetQrButton
        data={data}
        asset={asset}
        size="clamp(176px, 64cqw, 260px)"
        heroTag="receive-qr"
        viewKey="receive_qr"
      />
      <figcaption className={styles.caption} data-key="receive_qr_caption">
        {caption ?? ReceiveMessages.tapToEnlarge}
      </figcaption>
    </figure>
  );
}
