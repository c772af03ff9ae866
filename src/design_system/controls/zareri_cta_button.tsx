import type { ReactNode } from 'react';
import { ScaleDown } from '../layout/scale_down';
import { ProgressCircle } from '../views/progress_circle';
import styles from './zareri_cta_button.module.css';

interface ZareriCtaButtonProps {
  readonly label: string;
  /** Left out: the button is disabled. */
  readonly onPressed?: () => void;
  readonly leadingSvg?: ReactNode;
  readonly trailingSvg?: ReactNode;
  /** Shows that work goes on. It takes taps all the same: leave `onPressed` out to stop them. */
  readonly busy?: boolean;
  readonly viewKey?: string;
}

/** The call to action that ends most flows. */
export function ZareriCtaButton({
  label,
  onPressed,
  leadingSvg,
  trailingSvg,
  busy = false,
  viewKey,
}: ZareriCtaButtonProps) {
  return (
    <>
      <button
        type="button"
        className={styles.button}
        disabled={!onPressed}
        aria-label={label}
        aria-busy={busy}
        data-key={viewKey}
        onClick={onPressed}
      >
        {busy ? (
          <ProgressCircle size={20} thickness={2.2} color="#fff" />
        ) : (
          leadingSvg && <span className={styles.icon}>{leadingSvg}</span>
        )}
        <ScaleDown>{label}</ScaleDown>
        {trailingSvg && <span className={styles.icon}>{trailingSvg}</span>}
      </button>
      {/* A button that can't be pressed can't take the focus, so what it says would never be heard. */}
      <span className={styles.spoken} role="status">
        {onPressed ? '' : label}
      </span>
    </>
  );
}
