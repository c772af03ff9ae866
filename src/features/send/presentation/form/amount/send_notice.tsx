import { useEffect, useRef } from 'react';
import { ErrorCircleIcon, InfoIcon } from '#/design_system/icons/icons';
import styles from './send_notice.module.css';

interface SendNoticeProps {
  readonly title?: string;
  readonly text: string;
  /** Something went wrong; otherwise it only stands in the way. */
  readonly isError?: boolean;
}

export function SendNotice({ title, text, isError = false }: SendNoticeProps) {
  const NoticeIcon = isError ? ErrorCircleIcon : InfoIcon;
  const notice = useRef<HTMLDivElement>(null);
  useEffect(() => {
    // On a low screen it would come below what can be seen.
    if (isError && text) {
      notice.current?.scrollIntoView({ block: 'nearest' });
    }
  }, [isError, text]);
  return (
    <div ref={notice} className={styles.notice} data-error={isError} role={isError ? 'alert' : undefined}>
      <NoticeIcon size={20} />
      <div className={styles.texts}>
        {title && <strong className={styles.title}>{title}</strong>}
        <p>{text}</p>
      </div>
    </div>
  );
}
