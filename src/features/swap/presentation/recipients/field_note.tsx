import { type ReactNode, useEffect, useRef } from 'react';
import styles from './field_note.module.css';

interface FieldNoteProps {
  readonly tone: 'error' | 'warning' | 'quiet' | 'name';
  readonly viewKey: string;
  readonly children: ReactNode;
}

/** What is known of the text in the field above. */
export function FieldNote({ tone, viewKey, children }: FieldNoteProps) {
  const note = useRef<HTMLParagraphElement>(null);
  useEffect(() => {
    // On a low screen what is wrong, or who is paid, would come below what can be seen.
    if (tone === 'error' || tone === 'name') {
      void note.current?.scrollIntoView({ block: 'nearest' });
    }
  }, [tone]);
  return (
    <p
      ref={note}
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
