import type { ReactNode } from 'react';
import styles from './send_info_row.module.css';

interface SendInfoRowProps {
  readonly label: ReactNode;
  /** In smaller letters below the label. */
  readonly hint?: string;
  /** The label takes more than half of the row, beside a value that needs little room. */
  readonly isLabelWide?: boolean;
  /** The line that the others add up to. */
  readonly isEmphasized?: boolean;
  readonly viewKey?: string;
  /** The value. */
  readonly children: ReactNode;
}

/** One line of a list (`dl`) that tells what a payment is made of. */
export function SendInfoRow({
  label,
  hint,
  isLabelWide = false,
  isEmphasized = false,
  viewKey,
  children,
}: SendInfoRowProps) {
  return (
    <div className={styles.row} data-emphasis={isEmphasized} data-key={viewKey}>
      <dt className={styles.label} data-wide={isLabelWide}>
        {label}
        {hint && <small className={styles.hint}>{hint}</small>}
      </dt>
      <dd className={styles.value}>{children}</dd>
    </div>
  );
}
