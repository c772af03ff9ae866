import { type ReactNode, useRef } from 'react';
import { DeleteIcon } from '#/design_system/icons/icons';
import styles from './swipe_to_delete.module.css';
import { useRowSwipe } from './use_row_swipe';

interface SwipeToDeleteProps {
  readonly enabled: boolean;
  readonly viewKey: string;
  /** Asks and deletes. The row stays aside meanwhile, and comes back in any case: the list alone removes it. */
  readonly onSwiped: () => Promise<void>;
  readonly children: ReactNode;
}

export function SwipeToDelete({ enabled, viewKey, onSwiped, children }: SwipeToDeleteProps) {
  const view = useRef<HTMLDivElement>(null);
  const handlers = useRowSwipe(view, onSwiped);
  return (
    <div
      ref={view}
      className={styles.view}
      data-key={viewKey}
      data-enabled={enabled}
      {...(enabled && handlers)}
    >
      <div className={styles.background}>
        <DeleteIcon size={24} />
      </div>
      <div className={styles.row}>{children}</div>
    </div>
  );
}
