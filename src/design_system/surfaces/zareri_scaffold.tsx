import type { ReactNode } from 'react';
import { PushScreenHeader, type PushScreenHeaderProps } from './push_screen_header';
import { ZareriBackground } from './zareri_background';
import styles from './zareri_scaffold.module.css';

interface ZareriScaffoldProps extends Omit<PushScreenHeaderProps, 'below' | 'trailing'> {
  /** The view at the end of the header. */
  readonly action?: ReactNode;
  readonly children: ReactNode;
}

/** The usual pushed page. Its content has all the height below the header and scrolls when it needs more. */
export function ZareriScaffold({ action, children, ...header }: ZareriScaffoldProps) {
  return (
    <ZareriBackground>
      <main className={styles.page}>
        <PushScreenHeader {...header} trailing={action} />
        <div className={styles.body}>{children}</div>
      </main>
    </ZareriBackground>
  );
}
