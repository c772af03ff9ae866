import type { MouseEventHandler, ReactNode } from 'react';
import { ProgressCircle } from '../views/progress_circle';
import styles from './glass_button.module.css';

interface GlassButtonProps {
  readonly label: string;
  /** Spoken in place of the label. */
  readonly semanticLabel?: string;
  /** Left out: the button is disabled. */
  readonly onPressed?: MouseEventHandler<HTMLButtonElement>;
  readonly variant?: 'primary' | 'secondary';
  readonly icon?: ReactNode;
  /** Its work goes on: a circle turns in the label's place, so that the button stays as wide as it is. */
  readonly busy?: boolean;
  /** Takes the full width. */
  readonly expand?: boolean;
  readonly viewKey?: string;
}

export function GlassButton({
  label,
  semanticLabel,
  onPressed,
  variant = 'primary',
  icon,
  busy = false,
  expand = false,
  viewKey,
}: GlassButtonProps) {
  return (
    <button
      type="button"
      className={styles.button}
      disabled={!onPressed}
      aria-label={semanticLabel ?? (busy ? label : undefined)}
      aria-busy={busy}
      data-variant={variant}
      data-expand={expand}
      data-key={viewKey}
      onClick={onPressed}
    >
      {icon && <span className={styles.icon}>{icon}</span>}
      <span className={styles.label}>{label}</span>
      {busy && (
        <span className={styles.circle}>
          <ProgressCircle size={20} thickness={2.2} color="currentColor" />
        </span>
      )}
    </button>
  );
}
