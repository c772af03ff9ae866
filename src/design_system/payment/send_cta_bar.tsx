import type { CSSProperties, ReactNode } from 'react';
import { ZareriCtaButton } from '../controls/zareri_cta_button';
import styles from './send_cta_bar.module.css';
import { useUnreadButtons } from './use_unread_taps';

interface SendCtaBarProps {
  readonly label: string;
  /** Left out: the button is disabled. */
  readonly onPressed?: () => void;
  readonly leadingSvg?: ReactNode;
  readonly trailingSvg?: ReactNode;
  readonly busy?: boolean;
  /** Why it can't be pressed, where the label doesn't say so. */
  readonly reason?: string;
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
  // A busy button is back with other news.
  const unread = useUnreadButtons(button.busy === true);
  return (
    <div className={styles.bar} style={{ padding, '--backdrop': backdrop }} data-lower-bar {...unread}>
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
