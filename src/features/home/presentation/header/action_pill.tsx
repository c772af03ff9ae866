import type { Icon } from '#/design_system/icons/create_icon';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import styles from './action_pill.module.css';

interface ActionPillProps {
  readonly label: string;
  readonly icon: Icon;
  /** Left out: the pill is disabled. */
  readonly onTap?: () => void;
  /** Why it is disabled. */
  readonly hint?: string;
  /** It was tapped, and is done as soon as it can be. */
  readonly isAwaited?: boolean;
  readonly viewKey: string;
}

/** One of the actions below the balance. */
export function ActionPill({
  label,
  icon: PillIcon,
  onTap,
  hint,
  isAwaited = false,
  viewKey,
}: ActionPillProps) {
  return (
    <button
      type="button"
      className={styles.pill}
      disabled={!onTap}
      title={onTap ? undefined : hint}
      aria-busy={isAwaited}
      data-key={viewKey}
      data-ripple
      onClick={onTap}
    >
      <span className={styles.sign}>
        <span className={styles.icon}>
          <PillIcon size={22} />
        </span>
        {isAwaited && (
          <span className={styles.spinner}>
            <ProgressCircle size={22} thickness={2.5} color="#fff" />
          </span>
        )}
      </span>
      <span className={styles.label}>{label}</span>
    </button>
  );
}
