import type { ReactNode } from 'react';
import { guardTaps } from '#/design_system/controls/guard_taps';
import { PullToRefresh } from '#/design_system/controls/pull_to_refresh';
import { glideChildren } from '#/design_system/layout/glide_children';
import { GlassScaffold } from '#/design_system/surfaces/glass_scaffold';
import styles from './home_layout.module.css';

interface HomeLayoutProps {
  readonly header: ReactNode;
  /** Left out: the page can't be pulled. */
  readonly onRefresh?: () => Promise<void>;
  /** Comes and goes at any time, above the tab bar, and moves nothing. */
  readonly notice?: ReactNode;
  /** What stands on the panel below the header. */
  readonly children: ReactNode;
}

/** The coloured header and the panel that overlaps its lower edge, scrolled as one. */
export function HomeLayout({ header, onRefresh, notice, children }: HomeLayoutProps) {
  const content = (
    <div ref={guardTaps} className={styles.scroller}>
      {header}
      <div ref={glideChildren} className={styles.panel}>
        {children}
      </div>
    </div>
  );
  return (
    <GlassScaffold>
      <div className={styles.page} data-noticed={!!notice}>
        {onRefresh ? <PullToRefresh onRefresh={onRefresh}>{content}</PullToRefresh> : content}
        <div className={styles.notice}>{notice}</div>
      </div>
    </GlassScaffold>
  );
}
