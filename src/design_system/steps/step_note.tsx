/*
 * Shows a short text in one of four tones. The error tone alone gets the alert role, so screen
 * readers announce it without being asked.
 */
import type { ReactNode } from 'react';
import styles from './step_note.module.css';

export type NoteTone = 'quiet' | 'dim' | 'warning' | 'error';

interface StepNoteProps {
  readonly text: ReactNode;
  readonly tone?: NoteTone;
  readonly viewKey?: string;
}

export function StepNote({ text, tone = 'quiet', viewKey }: StepNoteProps) {
  return (
    <p
      className={styles.text}
      role={tone === 'error' ? 'alert' : undefined}
      data-tone={tone}
      data-key={viewKey}
    >
      {text}
    </p>
  );
}
