/*
 * Shows the wallet's total under a caption with an eye button. With neither a mask nor a total to
 * show, MissingTotal takes the place of the amount: a spinner at first, a notice later. Whether
 * amounts are hidden is up to the caller, which hears of taps through onToggle.
 */
import { useEffect, useState } from 'react';
import { EyeIcon, EyeOffIcon } from '#/design_system/icons/icons';
import { ScaleDown } from '#/design_system/layout/scale_down';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { HomeMessages } from '#/l10n/home_messages';
import { startTimer } from '#/toolkit/timers';
import { amountMask } from '../amount_mask';
import styles from './total_balance.module.css';

interface TotalBalanceProps {
  /** In dollars; null while it can't be known. */
  readonly total: string | null;
  readonly hidden: boolean;
  /** Left out: the eye does nothing. */
  readonly onToggle?: () => void;
}

const patienceMs = 10_000;

export function TotalBalance({ total, hidden, onToggle }: TotalBalanceProps) {
  const ToggleIcon = hidden ? EyeOffIcon : EyeIcon;
  // The mask goes before the total, so a hidden balance shows it even while the total is null, and
  // no spinner gives the gap away.
  const text = hidden ? amountMask : total;
  return (
    <div className={styles.balance}>
      <div className={styles.caption}>
        {HomeMessages.totalBalance}
        <button
          type="button"
          className={styles.eye}
          aria-label={hidden ? HomeMessages.showAmounts : HomeMessages.hideAmounts}
          disabled={!onToggle}
          data-key="home_toggle_amounts"
          data-flips
          onClick={onToggle}
        >
          <ToggleIcon size={18} />
        </button>
      </div>
      <div className={styles.amount} data-key="home_total_balance">
        {text === null ? (
          <MissingTotal />
        ) : (
          <ScaleDown key={text}>
            <bdi dir="ltr">{text}</bdi>
          </ScaleDown>
        )}
      </div>
    </div>
  );
}

/** Prices that have not come after a while may never come, and then nothing turns for ever. */
function MissingTotal() {
  const [isLate, setLate] = useState(false);
  // Runs once per mount, and what startTimer returns is the effect's cleanup. Once a total comes
  // or amounts are hidden this view goes, so the next missing total gets 10 seconds of its own.
  useEffect(() => startTimer(patienceMs, () => setLate(true)), []);
  return isLate ? (
    <span className={styles.missing}>{HomeMessages.noPrices}</span>
  ) : (
    <ProgressCircle size={24} thickness={2.5} color="#fff" />
  );
}
