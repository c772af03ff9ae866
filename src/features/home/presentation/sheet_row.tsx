import styles from './sheet_row.module.css';

interface SheetRowProps {
  readonly label: string;
  readonly value: string;
  /** In smaller letters below the value. */
  readonly detail?: string;
  /** The line that the others add up to. */
  readonly isTotal?: boolean;
  /** The value asks for something to be done. */
  readonly isWarning?: boolean;
  readonly viewKey?: string;
}

/** One line of a list (`dl`) in the home's sheets. */
export function SheetRow({
  label,
  value,
  detail,
  isTotal = false,
  isWarning = false,
  viewKey,
}: SheetRowProps) {
  return (
    <div className={styles.row} data-total={isTotal} data-warning={isWarning} data-key={viewKey}>
      <dt className={styles.label}>{label}</dt>
      <dd className={styles.value}>
        <bdi>{value}</bdi>
        {detail !== undefined && <bdi className={styles.detail}>{detail}</bdi>}
      </dd>
    </div>
  );
}
