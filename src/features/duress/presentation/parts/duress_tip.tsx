import type { ReactNode } from 'react';
import type { Icon } from '#/design_system/icons/create_icon';
import { DuressIconTile, type DuressTone } from './duress_icon_tile';
import styles from './duress_row.module.css';

interface DuressTipProps {
  readonly icon: Icon;
  readonly tone?: DuressTone;
  readonly title: string;
  readonly body?: string;
  readonly bodyKey?: string;
  /** What can be done about it. Goes below the texts where they would get too narrow. */
  readonly action?: ReactNode;
  readonly viewKey?: string;
}

/** A row that tells something. */
export function DuressTip({ icon, tone, title, body, bodyKey, action, viewKey }: DuressTipProps) {
  return (
    <div className={styles.row} data-key={viewKey}>
      <DuressIconTile icon={icon} tone={tone} />
      <div className={styles.wrapping}>
        <div className={styles.texts}>
          <p className={styles.title}>{title}</p>
          {body && (
            <p className={styles.body} data-key={bodyKey}>
              {body}
            </p>
          )}
        </div>
        {action}
      </div>
    </div>
  );
}
