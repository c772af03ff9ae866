/*
 * Draws one button for the ticker and one for dollars. The choice belongs to the caller: a click
 * only reports the unit it stands for, even when that unit is already in use.
 */
import { ReceiveMessages } from '#/l10n/receive_messages';
import styles from './unit_toggle.module.css';

interface UnitToggleProps {
  readonly ticker: string;
  readonly isInDollars: boolean;
  readonly onChanged: (isInDollars: boolean) => void;
}

/** Says what the amount beside it is typed in. */
export function UnitToggle({ ticker, isInDollars, onChanged }: UnitToggleProps) {
  // With isInDollars true, the comparison below gives false for the ticker and true for dollars,
  // so exactly one button is pressed.
  const segments = [
    { label: ticker, isDollars: false, viewKey: 'receive_unit_crypto' },
    { label: ReceiveMessages.usd, isDollars: true, viewKey: 'receive_unit_usd' },
  ];
  return (
    <span className={styles.units}>
      {segments.map(({ label, isDollars, viewKey }) => (
        <button
          key={viewKey}
          type="button"
          className={styles.unit}
          aria-pressed={isDollars === isInDollars}
          data-key={viewKey}
          // The field keeps the focus, and with it the keyboard.
          onMouseDown={(event) => event.preventDefault()}
          onClick={() => onChanged(isDollars)}
        >
          <bdi>{label}</bdi>
        </button>
      ))}
    </span>
  );
}
