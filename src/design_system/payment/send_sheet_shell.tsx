import type { ReactNode } from 'react';
import styles from './send_sheet_shell.module.css';

interface SendSheetShellProps {
  readonly title: string;
  readonly subtitle?: string;
  /** Scrolls where the screen is too low for it. */
  readonly children: ReactNode;
}

/**
 * The sheets of screens on which money is spent. It brings its own panel:
 *
 *     showSheet(router, () => <SendSheetShell title={title}>…</SendSheetShell>, { label: title, transparent: true });
 */
export function SendSheetShell({ title, subtitle, children }: SendSheetShellProps) {
  return (
    <div className={styles.shell}>
      <div className={styles.handle} />
      <h2 className={styles.title}>{title}</h2>
      {subtitle && <p className={styles.subtitle}>{subtitle}</p>}
      <div className={styles.body}>{children}</div>
    </div>
  );
}
