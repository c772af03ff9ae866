import type { ArrivalProgress } from '#/core/sync/arrival_progress';
import styles from './confirmation_bar.module.css';
import { confirmationSegments } from './confirmation_segments';

/** Draws what the count beside it says. */
export function ConfirmationBar({ progress }: { progress: ArrivalProgress }) {
  return (
    <div className={styles.bar} aria-hidden="true">
      {confirmationSegments(progress).map(({ span, filled, isNext, isApart }, index) => (
        <span
          // biome-ignore lint/suspicious/noArrayIndexKey: a segment is its place
          key={index}
          className={styles.segment}
          style={{ flexGrow: span, '--fill': filled }}
          data-next={isNext}
          data-apart={isApart}
        />
      ))}
    </div>
  );
}
