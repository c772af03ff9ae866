/*
 * Shows a text as one paragraph behind a small info icon.
 */
import { InfoIcon } from '#/design_system/icons/icons';
import styles from './info_line.module.css';

export function InfoLine({ text }: { text: string }) {
  return (
    <p className={styles.line}>
      <InfoIcon size={16} />
      {text}
    </p>
  );
}
