/*
 * Shows its children in a modal dialog marked as busy, over a barrier that can't be dismissed. The
 * dialog itself can take the focus, even where the children hold no control.
 */
import type { ReactNode } from 'react';
import styles from './dialog_view.module.css';
import { ModalBarrier } from './modal_barrier';

export function BlockingBarrierView({ label, children }: { label: string; children: ReactNode }) {
  return (
    <>
      <ModalBarrier dismissible={false} />
      <div className={styles.area}>
        <div
          className={styles.dialog}
          role="dialog"
          aria-modal="true"
          aria-busy="true"
          aria-label={label}
          tabIndex={-1}
          data-takes-focus
        >
          {children}
        </div>
      </div>
    </>
  );
}
