import type { ReactNode } from 'react';
import { QrCode } from './qr_code';
import styles from './qr_hero_card.module.css';

export interface QrHeroCardProps {
  readonly data: string;
  /** Side of the card: pixels, or any length of a style sheet such as "clamp(176px, 64cqw, 260px)". */
  readonly size: number | string;
  /** Has a square of 48.96 in the middle of the code. */
  readonly centerLogo: ReactNode;
}

/** The code of a coin on a white card with the coin's logo. */
export function QrHeroCard({ data, size, centerLogo }: QrHeroCardProps) {
  return (
    <div className={styles.card} style={{ '--side': typeof size === 'number' ? `${size}px` : size }}>
      <QrCode data={data} side={340} />
      <div className={styles.logo}>{centerLogo}</div>
    </div>
  );
}
