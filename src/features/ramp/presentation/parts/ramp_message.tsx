import type { ReactNode } from 'react';
import type { Icon } from '#/design_system/icons/create_icon';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import styles from './ramp_message.module.css';

interface RampMessageProps {
  /** Left out: it will be over soon. */
  readonly icon?: Icon;
  readonly text: string;
  /** What can be done about it. */
  readonly children?: ReactNode;
}

/** Takes the form's place. */
export function RampMessage({ icon: MessageIcon, text, children }: RampMessageProps) {
  return (
    <div className={styles.area}>
      <div className={styles.message}>
        {MessageIcon ? (
          <MessageIcon size={32} className={styles.icon} />
        ) : (
          <ProgressCircle size={32} thickness={3} />
        )}
        <p className={styles.text} role="status" data-key="ramp_message">
          {text}
        </p>
        {children}
      </div>
    </div>
  );
}
