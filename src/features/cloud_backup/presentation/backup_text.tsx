/*
 * Shows a short text in one of four tones.
 */
import type { ReactNode } from 'react';
import styles from './backup_text.module.css';

export type BackupTone = 'quiet' | 'dim' | 'warning' | 'error';

interface BackupTextProps {
  readonly text: ReactNode;
  readonly tone?: BackupTone;
  readonly viewKey?: string;
}

/**
 * Only an error gets the alert role, which makes screen readers announce it when it appears.
 */
export function BackupText({ text, tone = 'quiet', viewKey }: BackupTextProps) {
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
