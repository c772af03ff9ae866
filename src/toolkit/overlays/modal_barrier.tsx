import type { Ref } from 'react';
import { useRouter } from '../navigation/use_router';
import styles from './modal_barrier.module.css';

interface ModalBarrierProps {
  readonly ref?: Ref<HTMLDivElement>;
  /** Whether a tap closes the overlay, if that may be left now. */
  readonly dismissible: boolean;
  /** How much it darkens what lies below, from 0 to 1. */
  readonly shade?: number;
}

/** Keeps what lies below an overlay out of reach. */
export function ModalBarrier({ ref, dismissible, shade = 0.54 }: ModalBarrierProps) {
  const router = useRouter();
  return (
    <div
      ref={ref}
      className={styles.barrier}
      style={{ '--shade': shade }}
      data-darkens={shade > 0 || undefined}
    >
      {dismissible && (
        <button
          type="button"
          className={styles.dismiss}
          aria-label="Dismiss"
          tabIndex={-1}
          // Nobody wants to close what has only just come.
          data-unread
          // Where the first tap only ends the typing, the second one of a double tap would close what was typed.
          data-flips
          data-key="modal_barrier"
          // A text field keeps the focus until it is known whether the overlay may go.
          onMouseDown={(event) => event.preventDefault()}
          onClick={() => router.maybePop()}
        />
      )}
    </div>
  );
}
