import type { ReactNode } from 'react';
import { ZareriScaffold } from '#/design_system/surfaces/zareri_scaffold';
import { useStepFocus } from '#/toolkit/navigation/use_step_focus';
import { DuressStepBar, type StepPosition } from '../widgets/duress_step_bar';
import styles from './setup_frame.module.css';

interface SetupFrameProps {
  readonly title: string;
  readonly onBack?: () => void;
  readonly position?: StepPosition;
  /** Stay in sight below a long step. */
  readonly actions?: ReactNode;
  readonly children?: ReactNode;
}

/** Give each step its own `key`: it begins at its top. */
export function SetupFrame({ title, onBack, position, actions, children }: SetupFrameProps) {
  const content = useStepFocus<HTMLDivElement>();
  return (
    <ZareriScaffold title={title} onBack={onBack}>
      <div className={styles.frame}>
        {position && (
          <div className={styles.bar}>
            <DuressStepBar {...position} />
          </div>
        )}
        {/* biome-ignore lint/a11y/noNoninteractiveTabindex: On a low screen it scrolls, and keys have to get there. */}
        <div ref={content} className={styles.content} tabIndex={0} data-takes-focus>
          {children}
        </div>
        {actions && (
          <div className={styles.actions} data-lower-bar>
            {actions}
          </div>
        )}
      </div>
    </ZareriScaffold>
  );
}
