/*
 * Shows one failure sentence beside an icon, with the alert role so that screen readers announce
 * it as soon as it appears.
 */
import { ErrorCircleIcon } from '#/design_system/icons/icons';
import styles from './swap_failure_note.module.css';

interface SwapFailureNoteProps {
  readonly text: string;
  readonly viewKey?: string;
}

/** Why a swap didn't go on. */
export function SwapFailureNote({ text, viewKey }: SwapFailureNoteProps) {
  return (
    <div className={styles.note} role="alert" data-key={viewKey}>
      <ErrorCircleIcon size={20} />
      <span className={styles.text}>{text}</span>
    </div>
  );
}
