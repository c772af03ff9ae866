import type { Icon } from '#/design_system/icons/create_icon';
import styles from './action_pill.module.css';

interface ActionPillProps {
  readonly label: string;
  readonly icon: Icon;
  /** Left out: the pill is disabled. */
  readonly onTap?: () => void;
  /** Why it is disabled. */
  readonly hint?: string;
  readonly viewKey: string;
}

/** One of the actions below the balance. */
export function ActionPill({ label, icon: PillIcon, onTap, hint, viewKey }: ActionPillProps) {
  return (
    <button
      type="button"
      className={styles.pill}
      disabled={!onTap}
      title={onTap ? undefined : hint}
      data-key={viewKey}
      data-ripple
      onClick={onTap}
    >
      <PillIcon size={22} />
      <span className={styles.label}>{label}</span>
    </button>
  );
}
