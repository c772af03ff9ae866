/*
 * Lays out one row: a leading sign, a title over a caption with an optional detail, and whatever
 * the caller puts at the end.
 */
import type { ReactNode } from 'react';
import { type NoteTone, StepNote } from '#/design_system/steps/step_note';
import styles from './backup_row.module.css';

interface BackupRowProps {
  /** A square of 40. */
  readonly leading: ReactNode;
  /**
   * Isolated in a bdi, so that a name written from right to left doesn't reorder the text around
   * it.
   */
  readonly title: string;
  /**
   * Caption and detail share one note, so the tone applies to both; the dot between them appears
   * only with a detail.
   */
  readonly caption: string;
  /** Follows the caption. */
  readonly detail?: string;
  readonly tone?: NoteTone;
  readonly trailing?: ReactNode;
  readonly viewKey?: string;
}

/** A row that tells of an account or a wallet. */
export function BackupRow({ leading, title, caption, detail, tone, trailing, viewKey }: BackupRowProps) {
  return (
    <div className={styles.row} data-key={viewKey}>
      <span className={styles.leading}>{leading}</span>
      <div className={styles.texts}>
        <p className={styles.title}>
          <bdi>{title}</bdi>
        </p>
        <StepNote
          text={
            <span className={styles.caption}>
              <span>{caption}</span>
              {detail && (
                <span className={styles.detail}>
                  <span className={styles.dot}> · </span>
                  {detail}
                </span>
              )}
            </span>
          }
          tone={tone}
        />
      </div>
      {trailing}
    </div>
  );
}
