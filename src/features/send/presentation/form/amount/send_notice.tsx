import { type ReactNode, useEffect, useRef } from 'react';
import type { Icon } from '#/design_system/icons/create_icon';
import { ErrorCircleIcon, InfoIcon } from '#/design_system/icons/icons';
import styles from './send_notice.module.css';

interface SendNoticeProps {
  readonly title?: string;
  readonly text: string;
  /** Something went wrong; otherwise it only stands in the way. */
  readonly isError?: boolean;
  /** It answers what the user has just done. Errors do so always. */
  readonly isAnswer?: boolean;
  /** Takes the place of the one that the kind of notice has. */
  readonly icon?: Icon;
  readonly viewKey?: string;
  /** What can be done about it, below the text. */
  readonly children?: ReactNode;
}

export function SendNotice({
  title,
  text,
  isError = false,
  isAnswer = isError,
  icon: NoticeIcon = isError ? ErrorCircleIcon : InfoIcon,
  viewKey,
  children,
}: SendNoticeProps) {
  const notice = useRef<HTMLDivElement>(null);
  useEffect(() => {
    // On a low screen it would come below what can be seen.
    if (isAnswer && text) {
      notice.current?.scrollIntoView({ block: 'nearest' });
    }
  }, [isAnswer, text]);
  return (
    <div
      ref={notice}
      className={styles.notice}
      data-error={isError}
      data-key={viewKey}
      role={isError ? 'alert' : isAnswer ? 'status' : undefined}
    >
      <NoticeIcon size={20} />
      <div className={styles.texts}>
        {title && <strong className={styles.title}>{title}</strong>}
        <p>{text}</p>
        {children}
      </div>
    </div>
  );
}
