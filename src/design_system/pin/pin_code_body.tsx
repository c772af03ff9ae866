import { useLayoutEffect, useRef } from 'react';
import type { PinCooldown } from '#/core/security/pin_cooldown';
import { UnlockMessages } from '#/l10n/unlock_messages';
import { coverNewPin } from '#/toolkit/navigation/press_cover';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { useCountdown } from '#/toolkit/use_countdown';
import { useDigitKeys } from '../controls/use_digit_keys';
import type { Icon } from '../icons/create_icon';
import { ProgressCircle } from '../views/progress_circle';
import { DotsRow } from './dots_row';
import styles from './pin_code_body.module.css';
import { PinEntry } from './pin_entry';
import { PinKeypad } from './pin_keypad';
import { PinScreenShell } from './pin_screen_shell';
import { PinStatus } from './pin_status';

export interface PinCodeBodyProps {
  readonly title: string;
  readonly subtitle: string;
  /** Gets the six digits once. Nothing more can be typed until the owner shows an `error` or something else. */
  readonly onCompleted: (pin: string) => void;
  readonly hero?: boolean;
  readonly logoAsset?: string;
  readonly busyLabel?: string;
  readonly cooldown?: PinCooldown | null;
  /** The subtitle is an error message. */
  readonly isError?: boolean;
  /**
   * The PIN that waits is refused. That is said by rendering the owner: one that refuses two PINs in a row with the
   * same words needs something in its state that changes, such as a count.
   */
  readonly error?: boolean;
  readonly enabled?: boolean;
  /** It is chosen here, or entered once more: the second tap of the digit before begins neither. */
  readonly isNew?: boolean;
  readonly onBiometric?: () => void;
  readonly biometricIcon?: Icon;
}

/**
 * The one view for entering a PIN. What the PIN means is its owner's business:
 *
 *     <PinCodeBody key="confirm" title="Confirm your PIN" subtitle={message} error={hasMistake} onCompleted={confirm} />
 *
 * Another step needs another `key`.
 */
export function PinCodeBody(props: PinCodeBodyProps) {
  const { title, subtitle, onCompleted, busyLabel, cooldown = null, enabled = true } = props;
  const { hero = false, logoAsset, isError = false, isNew = false, onBiometric, biometricIcon } = props;
  const entry = useBloc(() => new PinEntry());
  const { digits, phase } = useBlocState(entry, (state) => state);
  const secondsLeft = useCountdown(cooldown);

  // React hands over new props exactly when the owner renders.
  useLayoutEffect(() => {
    if (props.error) {
      entry.reject();
    }
  }, [entry, props]);

  useLayoutEffect(() => {
    if (isNew) {
      coverNewPin();
    }
  }, [isNew]);
  const isNewRefused = isNew && phase === 'rejected';
  useLayoutEffect(() => {
    if (isNewRefused) {
      coverNewPin(true);
    }
  }, [isNewRefused]);

  // The countdown on the screen can be late; the clock isn't.
  const accepts = () => enabled && !cooldown?.isActive;
  const type = (digit: string) => {
    const pin = accepts() ? entry.type(digit) : null;
    if (pin !== null) {
      onCompleted(pin);
    }
  };
  const erase = () => {
    if (accepts()) {
      entry.erase();
    }
  };
  const dots = useRef<HTMLDivElement>(null);
  useDigitKeys(dots, { onDigit: type, onBackspace: erase });

  const isPaused = secondsLeft > 0;
  const progress = phase === 'rejected' ? undefined : UnlockMessages.digitsEntered[digits.length - 1];
  const message = isPaused && cooldown ? cooldown.message : subtitle;
  return (
    <PinScreenShell
      title={title}
      message={message}
      isError={isPaused || isError}
      busyLabel={busyLabel}
      hero={hero}
      logoAsset={logoAsset}
      body={
        <div ref={dots} className={styles.dots}>
          <DotsRow entered={digits.length} isRejected={phase === 'rejected'} />
          {busyLabel !== undefined && (
            <span className={styles.spinner} data-key="pin_busy_spinner">
              <ProgressCircle size={22} thickness={2.5} />
            </span>
          )}
          <PinStatus
            text={busyLabel ?? progress ?? message}
            cooldown={busyLabel === undefined ? cooldown : null}
          />
        </div>
      }
      keypad={
        <PinKeypad
          enabled={enabled && !isPaused}
          biometricEnabled={enabled}
          onDigit={type}
          onBackspace={erase}
          onBiometric={onBiometric}
          biometricIcon={biometricIcon}
        />
      }
    />
  );
}
