/*
 * Renders a warning as an icon and a text, with the kind left in data-kind for styles and tests to
 * find.
 */
import type { Icon } from '#/design_system/icons/create_icon';
import { EyeIcon, WarningIcon } from '#/design_system/icons/icons';
import styles from './dapp_warning.module.css';

interface DappWarningProps {
  readonly text: string;
  /** "danger": it can't be undone. "privacy": others learn of it. */
  readonly kind: 'danger' | 'privacy' | 'note';
  readonly icon?: Icon;
  readonly viewKey?: string;
}

/**
 * The default icon depends on kind, so kind has to stand before icon in this pattern.
 */
export function DappWarning({
  text,
  kind,
  icon: Icon = kind === 'privacy' ? EyeIcon : WarningIcon,
  viewKey,
}: DappWarningProps) {
  return (
    <p className={styles.warning} data-kind={kind} data-key={viewKey}>
      <Icon size={20} className={styles.icon} />
      <span>{text}</span>
    </p>
  );
}
