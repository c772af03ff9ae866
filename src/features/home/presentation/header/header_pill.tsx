import type { ReactNode } from 'react';
import styles from './header_pill.module.css';

interface HeaderPillProps {
  /** What stands before the text: a dot, a tick, a spinner. */
  readonly sign?: ReactNode;
  readonly text: string;
  /** What it says at other times. It is wide enough for that too, so that it seldom changes its size. */
  readonly room?: string;
  /** Makes the pill a button. */
  readonly onTap?: () => void;
  /** What a tap answers. */
  readonly hint?: string;
  readonly viewKey?: string;
}

/** The capsule in the middle of the home's header. */
export function HeaderPill({ sign, text, room, onTap, hint, viewKey }: HeaderPillProps) {
  const content = (
    <span key={text} className={styles.content}>
      {sign && (
        <span className={styles.sign} aria-hidden="true">
          {sign}
        </span>
      )}
      <bdi className={styles.text}>{text}</bdi>
    </span>
  );
  if (!onTap) {
    return (
      <div className={styles.pill} data-room-for={room} data-key={viewKey}>
        {content}
      </div>
    );
  }
  return (
    <button
      type="button"
      className={styles.pill}
      title={hint}
      data-room-for={room}
      data-key={viewKey}
      data-ripple
      onClick={onTap}
    >
      {content}
    </button>
  );
}
