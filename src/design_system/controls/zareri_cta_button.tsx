import { type ReactNode, useState } from 'react';
import { ScaleDown } from '../layout/scale_down';
import { ProgressCircle } from '../views/progress_circle';
import { Spoken } from '../views/spoken';
import styles from './zareri_cta_button.module.css';

interface ZareriCtaButtonProps {
  readonly label: string;
  /** Left out: the button is disabled. */
  readonly onPressed?: () => void;
  readonly leadingSvg?: ReactNode;
  readonly trailingSvg?: ReactNode;
  /** Shows that work goes on. It takes taps all the same: leave `onPressed` out to stop them. */
  readonly busy?: boolean;
  /** Why it can't be pressed, for those who hear it. Left out: the label says so. */
  readonly reason?: string;
  readonly viewKey?: string;
}

/** The call to action that ends most flows. */
export function ZareriCtaButton({
  label,
  onPressed,
  leadingSvg,
  trailingSvg,
  busy = false,
  reason,
  viewKey,
}: ZareriCtaButtonProps) {
  const [pressable, setPressable] = useState('');
  if (onPressed && label !== pressable) {
    setPressable(label);
  }
  // In the place of a sign, so that the label stays where it is.
  const circle = busy && <ProgressCircle size={20} thickness={2.2} color="#fff" />;
  const leading = (!trailingSvg && circle) || leadingSvg;
  const trailing = trailingSvg && (circle || trailingSvg);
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
        {leading && (
          <span key={`${label} sign`} className={styles.icon} data-extra={!leadingSvg}>
            {leading}
          </span>
        )}
        <ScaleDown key={label}>{label}</ScaleDown>
        {trailing && <span className={styles.icon}>{trailing}</span>}
      </button>
      {/*
       * A button that can't be pressed can't take the focus, so what it says would never be heard. While it does what it was
       * pressed for, its name is no news.
       */}
      <Spoken text={onPressed ? '' : (reason ?? (label === pressable ? '' : label))} />
    </>
  );
}
