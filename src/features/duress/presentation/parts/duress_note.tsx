/*
 * Shows one paragraph whose tone is left to the stylesheet, except that the destructive tone also
 * makes it an alert for screen readers.
 */
import styles from './duress_note.module.css';

interface DuressNoteProps {
  readonly text: string;
  readonly tone?: 'plain' | 'warning' | 'destructive';
  readonly viewKey?: string;
}

export function DuressNote({ text, tone = 'plain', viewKey }: DuressNoteProps) {
  return (
    <p
      className={styles.note}
      role={tone === 'destructive' ? 'alert' : undefined}
      data-tone={tone}
      data-key={viewKey}
    >
      {text}
    </p>
  );
}
