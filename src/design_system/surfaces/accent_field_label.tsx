import styles from './accent_field_label.module.css';

/** The small grey capitals above a field or a figure. */
export function AccentFieldLabel({ text }: { text: string }) {
  return <span className={styles.label}>{text}</span>;
}
