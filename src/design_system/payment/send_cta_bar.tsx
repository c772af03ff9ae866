import { type CSSProperties, type ReactNode, useRef } from 'react';
import { ZareriCtaButton } from '../controls/zareri_cta_button';
import styles from './send_cta_bar.module.css';
import { useUnreadTaps } from './use_unread_taps';

/** Of taps at one place. Whoever types an amount and goes on from there has seen what they tap. */
const fingertip = 48;

interface SendCtaBarProps {
  readonly label: string;
  /** Left out: the button is disabled. */
  readonly onPressed?: () => void;
  readonly leadingSvg?: ReactNode;
  readonly trailingSvg?: ReactNode;
  readonly busy?: boolean;
  readonly viewKey?: string;
  /** Another action, as plain text below the button. */
  readonly secondaryLabel?: string;
  /** Left out: that one is disabled. */
  readonly onSecondary?: () => void;
  readonly secondaryKey?: string;
  /** A line above the button. */
  readonly hint?: string | null;
  readonly isHintError?: boolean;
  /** The colour of what the bar lies on; the page's when left out. */
  readonly backdrop?: string;
  readonly padding?: CSSProperties['padding'];
}

/** The call to action at the lower edge of a screen on which money is spent. */
export function SendCtaBar({
  secondaryLabel,
  onSecondary,
  secondaryKey,
  hint,
  isHintError = false,
  backdrop,
  padding = '20px 20px 16px',
  ...button
}: SendCtaBarProps) {
  const bar = useRef<HTMLDivElement>(null);
  useUnreadTaps(bar, fingertip, button.busy === true);
  return (
    <div
      ref={bar}
      className={styles.bar}
      style={{ padding, '--backdrop': backdrop }}
      // The bar of the next step comes under the finger that called for it, and a busy button is back with other news.
      data-unread-buttons
      data-lower-bar
    >
      {hint && (
        <p className={styles.hint} role={isHintError ? 'alert' : undefined} data-key="send_cta_hint">
          {hint}
        </p>
      )}
      <ZareriCtaButton {...button} />
      {secondaryLabel && (
        <button
          type="button"
          className={styles.secondary}
          disabled={!onSecondary}
          data-key={secondaryKey}
          data-ripple
          onClick={onSecondary}
        >
          {secondaryLabel}
        </button>
      )}
    </div>
  );
}
