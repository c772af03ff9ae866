/*
 * Draws the shell's tabs as a row of buttons and reports the branch of the one tapped. It keeps no
 * state: the parent decides which branch is current, which are enabled and whether the bar can be
 * used.
 */
import { tint } from '#/design_system/theme/tint';
import type { FloatingTab } from './floating_tab';
import styles from './floating_tab_bar.module.css';

interface FloatingTabBarProps {
  readonly currentIndex: number;
  /** Is given the tab's branch. */
  readonly onTap: (branch: number) => void;
  readonly tabs: readonly FloatingTab[];
  readonly visible: boolean;
  /**
   * A tab whose branch isn't in here still shows, but disabled.
   */
  readonly enabledBranches: ReadonlySet<number>;
}

const fill = { '--fill': tint(0xff121420) };

/** The way between the main places of the app. It floats over the lower edge of its parent. */
export function FloatingTabBar({ currentIndex, onTap, tabs, visible, enabledBranches }: FloatingTabBarProps) {
  // A hidden bar stays mounted and is made inert, so it takes neither taps nor focus. Its
  // `data-lower-bar` mark is left out then.
  return (
    <nav className={styles.area} inert={!visible} data-lower-bar={visible || undefined}>
      <div className={styles.bar} style={fill}>
        {tabs.map(({ branch, icon: TabIcon, label }) => (
          <button
            key={branch}
            type="button"
            className={styles.tab}
            disabled={!enabledBranches.has(branch)}
            aria-label={label}
            aria-current={branch === currentIndex && 'page'}
            data-ripple
            data-key={`floating_tab_${branch}`}
            onClick={() => onTap(branch)}
          >
            <TabIcon size={23} />
          </button>
        ))}
      </div>
    </nav>
  );
}
