import type { ReactNode } from 'react';
import type { Icon } from '../icons/create_icon';
import { AccentSurface } from './accent_surface';
import styles from './notice_card.module.css';

interface NoticeCardProps {
  readonly icon: Icon;
  readonly title: string;
  /** At the end of the title's line. */
  readonly figure?: { readonly text: string; readonly viewKey?: string };
  readonly body: string;
  /** In smaller letters below the body. */
  readonly note?: string;
  /** Makes the whole card a button; it holds no other then. */
  readonly onTap?: () => void;
  readonly viewKey: string;
  readonly children: ReactNode;
}

/** Tells what the wallet does or could do, with what belongs to it below the text. */
export function NoticeCard({
  icon: NoticeIcon,
  title,
  figure,
  body,
  note,
  onTap,
  viewKey,
  children,
}: NoticeCardProps) {
  return (
    <AccentSurface variant="card" padding={16} onTap={onTap} viewKey={viewKey}>
      <span className={styles.head}>
        <span className={styles.icon}>
          <NoticeIcon size={20} />
        </span>
        <strong className={styles.title}>{title}</strong>
        {figure && (
          <span className={styles.figure} data-key={figure.viewKey}>
            {figure.text}
          </span>
        )}
      </span>
      <span className={styles.body}>{body}</span>
      {note !== undefined && <span className={styles.note}>{note}</span>}
      <span className={styles.content}>{children}</span>
    </AccentSurface>
  );
}
