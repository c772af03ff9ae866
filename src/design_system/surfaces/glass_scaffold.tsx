import type { ReactNode } from 'react';
import styles from './glass_scaffold.module.css';

interface GlassScaffoldProps {
  /** `<header className="app-bar">`; what is below scrolls behind it. */
  readonly appBar?: ReactNode;
  /** Keeps the content clear of the app bar and of the system's bars. */
  readonly safeArea?: boolean;
  readonly children: ReactNode;
}

/** A page on the accent's background that scrolls when it is too long. */
export function GlassScaffold({ appBar, safeArea = false, children }: GlassScaffoldProps) {
  return (
    <main className={styles.scaffold} data-has-bar={!!appBar}>
      {appBar && <div className={styles.bar}>{appBar}</div>}
      <div className={styles.body} data-safe-area={safeArea}>
        {children}
      </div>
    </main>
  );
}
