import type { ReactNode } from 'react';
import styles from './send_dock_panel.module.css';

interface SendDockPanelProps {
  readonly left: ReactNode;
  readonly right: ReactNode;
  /** What stands below both halves, from the top. */
  readonly children?: ReactNode;
}

/** The panel at the foot of a form in which somebody types an amount. */
export function SendDockPanel({ left, right, children }: SendDockPanelProps) {
  return (
    <div className={styles.panel} data-lower-bar>
      <div className={styles.halves}>
        <div className={styles.half}>{left}</div>
        <div className={styles.half}>{right}</div>
      </div>
      <hr className={styles.divider} />
      {children}
    </div>
  );
}

/** Its colour, as the `backdrop` of a `SendCtaBar` that lies in it. */
SendDockPanel.surface = 'var(--accent-dark-shade-1)';
