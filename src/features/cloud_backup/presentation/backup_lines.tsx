import type { ReactNode } from 'react';
import rows from './backup_row.module.css';

interface BackupLinesProps {
  /** A square of 40. */
  readonly leading: ReactNode;
  readonly viewKey?: string;
  readonly children: ReactNode;
}

/** How something stands, in a few lines beside a sign. */
export function BackupLines({ leading, viewKey, children }: BackupLinesProps) {
  return (
    <div className={rows.row} data-key={viewKey}>
      <span className={rows.leading}>{leading}</span>
      <div className={rows.texts}>{children}</div>
    </div>
  );
}
