/*
 * Draws a small icon with a line of explanation, marked as a warning if the caller says so.
 */
import type { ReactNode } from 'react';
import type { Icon } from '#/design_system/icons/create_icon';
import styles from './review_note.module.css';

interface ReviewNoteProps {
  readonly icon: Icon;
  /** It costs something. */
  readonly isWarning?: boolean;
  readonly viewKey?: string;
  readonly children: ReactNode;
}

/** What a term means, below all of them. */
export function ReviewNote({ icon: NoteIcon, isWarning = false, viewKey, children }: ReviewNoteProps) {
  // React writes data-warning as "true" or "false" and doesn't drop it, so styles have to match
  // the value, not the mere presence.
  return (
    <p className={styles.note} data-warning={isWarning} data-key={viewKey}>
      <NoteIcon size={14} />
      <span>{children}</span>
    </p>
  );
}
