import type { ReactNode } from 'react';
import { useStepFocus } from '#/toolkit/navigation/use_step_focus';
import { ZareriScaffold } from '../surfaces/zareri_scaffold';
import { StepBar, type StepPosition } from './step_bar';
import styles from './step_frame.module.css';

interface StepFrameProps {
  readonly title: string;
  readonly onBack?: () => void;
  readonly position?: StepPosition;
  /** Stay in sight below a long step. */
  readonly actions?: ReactNode;
  readonly children?: ReactNode;
}

/** Give each step its own `key`: it begins at its top. */
export function StepFrame({ title, onBack, position, actions, children }: StepFrameProps) {
  const content = useStepFocus<HTMLDivElement>();
  return (
    <ZareriScaffold title={title} onBack={onBack}>
      {/* The next step comes under the finger that called for it, and nobody must choose for their wallets unread. */}
      <div className={styles.frame} data-unread>
        {position && (
          <div className={styles.bar}>
            <StepBar {...position} />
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
