import type { ReactNode } from 'react';
import { AccentSurface } from '../surfaces/accent_surface';
import { tint } from '../theme/tint';
import styles from './send_info_card.module.css';

const divider = { '--divider': tint(0x24325a96) };

/** What a payment is made of: one `SendInfoRow` below the other, with a line between them. */
export function SendInfoCard({ children }: { children: ReactNode }) {
  return (
    <AccentSurface variant="card" padding="0 18px">
      <dl className={styles.rows} style={divider}>
        {children}
      </dl>
    </AccentSurface>
  );
}
