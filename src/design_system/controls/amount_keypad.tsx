import { type ReactNode, useRef } from 'react';
import { type KeypadKey, keypadKeyLabels } from '#/core/money/keypad_input';
import { BackspaceIcon } from '../icons/icons';
import styles from './amount_keypad.module.css';
import { useDigitKeys } from './use_digit_keys';
import { useLongPress } from './use_long_press';
import { useQuickTaps } from './use_quick_taps';

interface AmountKeypadProps {
  readonly onKey: (key: KeypadKey) => void;
  /** Enter on a keyboard. Where it can't go on, say why: nobody hears a button that is disabled. */
  readonly onEnter?: () => void;
  /** It pastes an amount. */
  readonly onPaste?: () => void;
  /** Whether the amount may have decimals. */
  readonly allowDecimal: boolean;
  /** Spoken labels of the two keys that show a sign. */
  readonly decimalLabel: string;
  readonly deleteLabel: string;
}

const digits = ['one', 'two', 'three', 'four', 'five', 'six', 'seven', 'eight', 'nine'] as const;
const digitKeys = ['zero', ...digits] as const;

/**
 * Tells which key was pressed, here or on a keyboard; its owner keeps the text. Holding the delete key clears all.
 */
export function AmountKeypad({
  onKey,
  onEnter,
  onPaste,
  allowDecimal,
  decimalLabel,
  deleteLabel,
}: AmountKeypadProps) {
  const keypad = useRef<HTMLDivElement>(null);
  useDigitKeys(keypad, {
    onDigit: (digit) => onKey(digitKeys[Number(digit)] ?? 'zero'),
    onDecimal: () => allowDecimal && onKey('decimal'),
    onBackspace: () => onKey('backspace'),
    onEnter,
    onPaste,
  });
  const clearing = useLongPress(() => onKey('clear'));
  const digit = (key: KeypadKey) => (
    <Key key={key} viewKey={`keypad_${keypadKeyLabels[key]}`} onTap={() => onKey(key)}>
      {keypadKeyLabels[key]}
    </Key>
  );
  return (
    // 1 comes first on every telephone, whichever way people read.
    <div ref={keypad} className={styles.keypad} dir="ltr">
      {digits.map(digit)}
      <Key
        viewKey="keypad_dot"
        label={decimalLabel}
        onTap={allowDecimal ? () => onKey('decimal') : undefined}
      >
        {keypadKeyLabels.decimal}
      </Key>
      {digit('zero')}
      <div className={styles.holdable} {...clearing}>
        <Key viewKey="keypad_del" label={deleteLabel} onTap={() => onKey('backspace')}>
          <BackspaceIcon size={23} />
        </Key>
      </div>
    </div>
  );
}

interface KeyProps {
  readonly viewKey: string;
  readonly label?: string;
  readonly onTap?: () => void;
  readonly children: ReactNode;
}

function Key({ viewKey, label, onTap, children }: KeyProps) {
  const taps = useQuickTaps(() => onTap?.());
  return (
    <button
      type="button"
      className={styles.key}
      disabled={!onTap}
      aria-label={label}
      data-key={viewKey}
      data-ripple
      {...taps}
    >
      {children}
    </button>
  );
}
