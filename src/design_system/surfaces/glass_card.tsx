import type { ReactNode } from 'react';
import styles from './glass_card.module.css';

interface GlassCardProps {
  /** 0 where the card holds rows from edge to edge. */
  readonly padding?: number;
  readonly children: ReactNode;
}

export function GlassCard({ padding = 20, children }: GlassCardProps) {
  return (
    <div className={styles.card} style={{ padding }}>
      {children}
    </div>
  );
}
