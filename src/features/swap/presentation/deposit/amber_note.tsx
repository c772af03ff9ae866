/*
 * Sets an icon beside the given children in a box with the role of a note, and exposes viewKey as
 * data-key so that the box can be found.
 */
import type { ReactNode } from 'react';
import type { Icon } from '#/design_system/icons/create_icon';
import styles from './amber_note.module.css';

interface AmberNoteProps {
  readonly icon: Icon;
  readonly viewKey: string;
  readonly children: ReactNode;
}

/** What somebody has to know before they do anything else. */
export function AmberNote({ icon: NoteIcon, viewKey, children }: AmberNoteProps) {
  return (
    <div className={styles.note} role="note" data-key={viewKey}>
      <NoteIcon size={18} />
      <div className={styles.text}>{children}</div>
    </div>
  );
}
