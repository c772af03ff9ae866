import type { ReactNode } from 'react';
import { guardTaps } from '#/design_system/controls/guard_taps';
import { PullToRefresh } from '#/design_system/controls/pull_to_refresh';
import { GlassScaffold } from '#/design_system/surfaces/glass_scaffold';
import styles from './home_layout.module.css';

interface HomeLayoutProps {
  readonly header: ReactNode;
  /** Left out: the page can't be pulled, and nothing on the panel can be tapped. */
  readonly onRefresh?: () => Promise<void>;
  /** What stands on the panel below the header. */
  readonly children: ReactNode;
}

/** The coloured header and the panel that overlaps its lower edge, scrolled as one. */
export function HomeLayout({ header, onRefresh, children }: HomeLayoutProps) {
  const content = (
    <div ref={guardTaps} className={styles.scroller}>
      {header}
      <div className={styles.panel} inert={!onRefresh}>
        {children}
      </div>
    </div>
  );
  return (
    <GlassScaffold>
      <div className={styles.page}>
        {onRefresh ? <PullToRefresh onRefresh={onRefresh}>{content}</PullToRefresh> : content}
      </div>
    </GlassScaffold>
  );
}
