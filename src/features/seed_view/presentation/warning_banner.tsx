/*
 * Shows a warning text beside an icon, in a paragraph with its own style.
 */
import { WarningIcon } from '#/design_system/icons/icons';
import styles from './warning_banner.module.css';

export function WarningBanner({ text }: { text: string }) {
  return (
    <p className={styles.banner}>
      <WarningIcon size={20} />
      <span>{text}</span>
    </p>
  );
}
