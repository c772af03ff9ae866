import { type ReactNode, useId, useRef } from 'react';
import { useStepFocus } from '#/toolkit/navigation/use_step_focus';
import { LockBackdrop } from '../surfaces/lock_backdrop';
import { coinLogo } from '../theme/coin_pictures';
import { tint } from '../theme/tint';
import { PinHeroLogo } from './pin_hero_logo';
import styles from './pin_screen_shell.module.css';

interface PinScreenShellProps {
  readonly title: string;
  readonly message: string;
  readonly isError: boolean;
  /** Takes the place of the message when it lasts. */
  readonly busyLabel?: string;
  /** The dots and what belongs to them. */
  readonly body: ReactNode;
  readonly keypad: ReactNode;
  /** In the middle and with a logo; otherwise at the left edge. */
  readonly hero: boolean;
  /** The app's own icon when left out. */
  readonly logoAsset?: string;
}

const bloomAlignment = { x: 0, y: -0.12 };
const tints = { '--hero-message': tint(0xff9fb6e8) };

/** Spreads over a tall screen and scrolls on a short one. Fills its parent. */
export function PinScreenShell({
  title,
  message,
  isError,
  busyLabel,
  body,
  keypad,
  hero,
  logoAsset = coinLogo(null),
}: PinScreenShellProps) {
  const heading = useStepFocus();
  const messageId = useId();
  // What was said before stays until the label shows, so that a quick check changes nothing on the screen.
  const resting = useRef({ message, isError });
  const longest = useRef(message);
  if (message.length > longest.current.length) {
    longest.current = message;
  }
  const isBusy = busyLabel !== undefined;
  if (!isBusy) {
    resting.current = { message, isError };
  }
  return (
    <LockBackdrop bloomAlignment={bloomAlignment}>
      <div className={styles.safe}>
        <div className={styles.column} style={tints} data-hero={hero}>
          {hero && <PinHeroLogo asset={logoAsset} />}
          {/* Said with its message: a refusal can lead back to the first step. */}
          <h1
            ref={heading}
            className={hero ? styles.heroTitle : styles.title}
            tabIndex={-1}
            aria-describedby={messageId}
            data-takes-focus
          >
            {title}
          </h1>
          <div className={styles.messages} data-room-for={longest.current}>
            <p
              id={messageId}
              className={styles.message}
              data-error={resting.current.isError}
              data-key="pin_message"
              aria-hidden={isBusy}
            >
              {resting.current.message}
            </p>
            {isBusy && <p className={styles.busy}>{busyLabel}</p>}
          </div>
          {body}
          {keypad}
        </div>
      </div>
    </LockBackdrop>
  );
}
