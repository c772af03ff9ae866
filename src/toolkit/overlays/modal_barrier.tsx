import type { Ref } from 'react';
import { useRouter } from '../navigation/use_router';
import styles from './modal_barrier.module.css';

interface ModalBarrierProps {
  readonly ref?: Ref<HTMLDivElement>;
  /** Whether a tap closes the overlay, if that may be left now. */
  readonly dismissible: boolean;
  readonly color?: string;
}

/** Keeps what lies below an overlay out of reach. */
export function ModalBarrier({ ref, dismissible, color }: ModalBarrierProps) {
  const router = useRouter();
  return (
    <div ref={ref} className={styles.barrier} style={{ background: color }}>
      {dismissible && (
        <button
          type="button"
          className={styles.dismiss}
          aria-label="Dismiss"
          tabIndex={-1}
          data-key="modal_barrier"
          onClick={() => router.maybePop()}
        />
      )}
    </div>
  );
}
