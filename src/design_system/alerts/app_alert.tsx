import type { ReactNode } from 'react';
import styles from './app_alert.module.css';

export type AppAlertActionStyle = 'preferred' | 'destructive' | 'neutral';

export interface AppAlertAction {
  readonly label: string;
  readonly style: AppAlertActionStyle;
  /** Left out: the button is disabled. */
  readonly onPressed?: () => void;
  readonly viewKey?: string;
}

export interface AppAlertProps {
  readonly title?: string;
  /** The name of what the alert is about. */
  readonly subject?: string;
  readonly message?: string;
  /** Below the texts: a text field, or a column of notes. */
  readonly content?: ReactNode;
  /** In reading order: where there is room for two buttons side by side, the first one comes first. */
  readonly actions: readonly AppAlertAction[];
  readonly viewKey?: string;
}

/** The card of a confirmation or a short notice. `showAppAlert` puts it on the screen. */
export function AppAlert({ title, subject, message, content, actions, viewKey }: AppAlertProps) {
  return (
    <div className={styles.card} data-key={viewKey}>
      <div className={styles.body}>
        {(title || message) && (
          <div className={styles.texts}>
            {title && <h2 className={styles.title}>{title}</h2>}
            {subject && <p className={styles.subject}>{subject}</p>}
            {message && <p className={styles.message}>{message}</p>}
          </div>
        )}
        {content}
      </div>
      <div className={styles.actions} data-stacked={actions.length > 2}>
        {actions.map(({ label, style, onPressed, viewKey }) => (
          <button
            key={label}
            type="button"
            className={styles.action}
            disabled={!onPressed}
            data-style={style}
            data-key={viewKey}
            onClick={onPressed}
          >
            {label}
          </button>
        ))}
      </div>
    </div>
  );
}
