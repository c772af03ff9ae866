/*
 * Draws the keys for entering a PIN and passes taps on through callbacks; it holds no digits
 * itself. The digit and delete keys share one switch while the biometric key has its own, so a
 * cooldown in `PinCodeBody` can pause typing and leave biometrics usable. `PinKeypad` lays out the
 * keys, and `PinKey` checks the switch at the moment of the tap.
 */
import type { ReactNode } from 'react';
import { UnlockMessages } from '#/l10n/unlock_messages';
import { useQuickTaps } from '../controls/use_quick_taps';
import type { Icon } from '../icons/create_icon';
import { BackspaceIcon } from '../icons/first_icons';
import styles from './pin_keypad.module.css';

export interface PinKeypadProps {
  readonly onDigit: (digit: string) => void;
  readonly onBackspace: () => void;
  /** Without it or its icon there is no biometric key. */
  readonly onBiometric?: () => void;
  readonly biometricIcon?: Icon;
  /** The digits and the delete key. */
  readonly enabled: boolean;
  readonly biometricEnabled: boolean;
}

/**
 * In the order they are drawn. Zero is missing because it comes after the biometric key.
 */
const digits = ['1', '2', '3', '4', '5', '6', '7', '8', '9'];
const iconSize = 28;

export function PinKeypad({
  onDigit,
  onBackspace,
  onBiometric,
  biometricIcon: BiometricIcon,
  enabled,
  biometricEnabled,
}: PinKeypadProps) {
  // Also called by itself for "0", so that key gets the same identifier pattern and switch as the
  // others.
  const digitKey = (digit: string) => (
    <PinKey
      key={digit}
      identifier={`pin_key_${digit}`}
      label={digit}
      kind="digit"
      enabled={enabled}
      onTap={() => onDigit(digit)}
    >
      {digit}
    </PinKey>
  );
  // The fixed direction keeps 1, 2, 3 running from left to right in right-to-left languages too.
  // The empty span stands in for a missing biometric key, so "0" stays the eleventh child either
  // way.
  return (
    <div className={styles.keypad} dir="ltr" data-lower-bar>
      {digits.map(digitKey)}
      {onBiometric && BiometricIcon ? (
        <PinKey
          identifier="pin_key_biometric"
          label={UnlockMessages.biometricUnlock}
          kind="biometric"
          enabled={biometricEnabled}
          onTap={onBiometric}
        >
          <BiometricIcon size={iconSize} strokeWidth={2} />
        </PinKey>
      ) : (
        <span />
      )}
      {digitKey('0')}
      <PinKey
        identifier="pin_key_backspace"
        label={UnlockMessages.deleteDigit}
        kind="delete"
        enabled={enabled}
        onTap={onBackspace}
      >
        <BackspaceIcon size={iconSize} strokeWidth={1.75} />
      </PinKey>
    </div>
  );
}

interface PinKeyProps {
  readonly identifier: string;
  readonly label: string;
  readonly kind: 'digit' | 'biometric' | 'delete';
  readonly enabled: boolean;
  readonly onTap: () => void;
  readonly children: ReactNode;
}

/** A disabled key keeps the keyboard focus: most are back a moment later. */
function PinKey({ identifier, label, kind, enabled, onTap, children }: PinKeyProps) {
  // `aria-disabled` only announces the state and doesn't block clicks as `disabled` would. Without
  // this check a disabled key would still call `onTap`.
  const taps = useQuickTaps(() => enabled && onTap());
  return (
    <button
      type="button"
      className={styles.key}
      aria-label={label}
      aria-disabled={!enabled}
      data-kind={kind}
      data-key={identifier}
      data-ripple
      {...taps}
    >
      {children}
    </button>
  );
}
