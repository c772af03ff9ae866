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
  return (
    <div className={styles.notice} data-error={isError} role={isError ? 'alert' : undefined}>
      <NoticeIcon size={20} />
      <div className={styles.texts}>
        {title && <strong className={styles.title}>{title}</strong>}
        <p>{text}</p>
      </div>
    </div>
  );
}
