import type { ReactNode } from 'react';
import styles from './field_note.module.css';

interface FieldNoteProps {
  readonly tone: 'error' | 'warning' | 'quiet' | 'name';
  readonly viewKey: string;
  readonly children: ReactNode;
}

/** What is known of the text in the field above. */
export function FieldNote({ tone, viewKey, children }: FieldNoteProps) {
  return (
    <p
      className={styles.note}
      role={tone === 'error' ? 'alert' : undefined}
      dir="auto"
      data-tone={tone}
      data-key={viewKey}
    >
      {children}
    </p>
  );
}
