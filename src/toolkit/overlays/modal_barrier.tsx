import type { Ref } from 'react';
import { useRouter } from '../navigation/use_router';
import styles from './modal_barrier.module.css';

interface ModalBarrierProps {
  readonly ref?: Ref<HTMLDivElement>;
  /** Whether a tap closes the overlay, if that may be left now. */
  readonly dismissible: boolean;
  /** Doesn't darken what lies below. */
  readonly isClear?: boolean;
}

/** Keeps what lies below an overlay out of reach. */
export function ModalBarrier({ ref, dismissible, isClear = false }: ModalBarrierProps) {
  const router = useRouter();
  return (
    <div ref={ref} className={styles.barrier} data-clear={isClear}>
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
