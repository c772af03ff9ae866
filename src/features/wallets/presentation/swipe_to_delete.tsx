/*
 * Wraps a list row so that it can be deleted by a swipe or by a button. Both ways come from the
 * same `useRowSwipe` call, which is given the element to move and the `onSwiped` to run.
 */
import { type ReactNode, useRef } from 'react';
import { IconButton } from '#/design_system/controls/icon_button';
import { DeleteIcon } from '#/design_system/icons/icons';
import { WalletListMessages } from '#/l10n/wallet_list_messages';
import styles from './swipe_to_delete.module.css';
import { useRowSwipe } from './use_row_swipe';

interface SwipeToDeleteProps {
  readonly enabled: boolean;
  /** What is deleted. */
  readonly name: string;
  /**
   * Also the stem of the button's key: `row` gives `row_button`.
   */
  readonly viewKey: string;
  /** Asks and deletes. The row stays aside meanwhile, and comes back in any case: the list alone removes it. */
  readonly onSwiped: () => Promise<void>;
  readonly children: ReactNode;
}

export function SwipeToDelete({ enabled, name, viewKey, onSwiped, children }: SwipeToDeleteProps) {
  const view = useRef<HTMLDivElement>(null);
  const { handlers, remove } = useRowSwipe(view, onSwiped);
  // When disabled, the row gets neither the swipe handlers nor the button, as spreading `false`
  // adds no props. The children are shown either way.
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
      <div className={styles.row}>
        {children}
        {enabled && (
          <IconButton
            label={WalletListMessages.delete(name)}
            icon={DeleteIcon}
            size={20}
            className={styles.delete}
            viewKey={`${viewKey}_button`}
            onPressed={remove}
          />
        )}
      </div>
    </div>
  );
}
