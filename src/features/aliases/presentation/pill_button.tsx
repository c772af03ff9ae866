/*
 * Draws the button of the alias steps, with a label that goes through ScaleDown. Having no
 * onPressed is what disables it. Its type is button, so inside the form of the claim a tap calls
 * onPressed and doesn't submit.
 */
import { ScaleDown } from '#/design_system/layout/scale_down';
import styles from './pill_button.module.css';

interface PillButtonProps {
  readonly label: string;
  readonly variant?: 'gradient' | 'outlined';
  /** Left out: the button is disabled. */
  readonly onPressed?: () => void;
  readonly viewKey: string;
}

export function PillButton({ label, variant = 'gradient', onPressed, viewKey }: PillButtonProps) {
  return (
    <button
      type="button"
      className={styles.button}
      disabled={!onPressed}
      aria-label={label}
      data-variant={variant}
      data-key={viewKey}
      onClick={onPressed}
    >
      <ScaleDown>{label}</ScaleDown>
    </button>
  );
}
