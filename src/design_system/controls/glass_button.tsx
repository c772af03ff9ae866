import type { MouseEventHandler, ReactNode } from 'react';
import styles from './glass_button.module.css';

interface GlassButtonProps {
  readonly label: string;
  /** Spoken in place of the label. */
  readonly semanticLabel?: string;
  /** Left out: the button is disabled. */
  readonly onPressed?: MouseEventHandler<HTMLButtonElement>;
  readonly variant?: 'primary' | 'secondary';
  readonly icon?: ReactNode;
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
  expand = false,
  viewKey,
}: GlassButtonProps) {
  return (
    <button
      type="button"
      className={styles.button}
      disabled={!onPressed}
      aria-label={semanticLabel}
      data-variant={variant}
      data-expand={expand}
      data-key={viewKey}
      onClick={onPressed}
    >
      {icon && <span className={styles.icon}>{icon}</span>}
      <span className={styles.label}>{label}</span>
    </button>
  );
}
