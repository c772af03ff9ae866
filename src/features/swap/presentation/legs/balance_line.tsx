/*
 * Shows the balance under the amount that is paid, with a button that asks for all of it. For the
 * 'onboard' direction it returns early with a line about the deposit address, as no balance of
 * this wallet matters there. What the button does is left to onMax.
 */
import { AmountFormatter } from '#/core/money/amount_formatter';
import { swapFormattingAsset } from '#/core/swaps/swap_formatting_asset';
import { ScaleDown } from '#/design_system/layout/scale_down';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import type { UnifiedSwapState } from '../unified_swap_state';
import styles from './balance_line.module.css';

interface BalanceLineProps {
  readonly state: UnifiedSwapState;
  readonly onMax: () => void;
}

/** What the wallet has of the asset that it pays with. Somebody who pays from outside reads that they will. */
export function BalanceLine({ state, onMax }: BalanceLineProps) {
  const { direction, from, insufficientBalance, isSyncSettled, sendBalanceAtomic: balance } = state;
  if (direction === 'onboard') {
    return (
      <p className={styles.promise}>
        <ScaleDown>{SwapFormMessages.depositAddressPromised}</ScaleDown>
      </p>
    );
  }
  // Until the sync has settled, a balance may be out of date, so a dash stands in and the max
  // button is missing. A balance of zero is known and is shown.
  const isKnown = isSyncSettled && balance !== null;
  const text = isKnown ? AmountFormatter.format(balance, swapFormattingAsset(from), { group: true }) : '—';
  return (
    <div className={styles.line}>
      <span className={styles.balance} data-too-little={insufficientBalance} data-key="swap_balance">
        <ScaleDown>
          <bdi dir="ltr">{SwapFormMessages.xSwapBalance(text)}</bdi>
        </ScaleDown>
      </span>
      {isKnown && (
        <button type="button" className={styles.max} data-key="swap_max" onClick={onMax}>
          {SwapFormMessages.max}
        </button>
      )}
    </div>
  );
}
