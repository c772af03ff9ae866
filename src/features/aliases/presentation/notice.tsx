/*
 * Draws a small icon and a text in one tone.
 */
import type { Icon } from '#/design_system/icons/create_icon';
import styles from './notice.module.css';

interface NoticeProps {
  readonly icon: Icon;
  readonly tone?: 'quiet' | 'good' | 'warning' | 'error';
  readonly text: string;
}

/**
 * The icon is renamed because JSX takes a lowercase tag for an HTML element.
 */
export function Notice({ icon: NoticeIcon, tone = 'quiet', text }: NoticeProps) {
  return (
    <p className={styles.notice} data-tone={tone}>
      <NoticeIcon size={16} />
      {text}
    </p>
  );
}
