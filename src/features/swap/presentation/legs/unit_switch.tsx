/*
 * Shows the amount to pay in the unit that isn't in use, and offers to change over to it.
 * `equivalentOf` writes the text, which serves as the visible value and as the first part of the
 * button's spoken label. The denomination itself lives in the state: a tap only reports the other
 * one through `onChanged`.
 */
import { SwapVerticalIcon } from '#/design_system/icons/icons';
import { ScaleDown } from '#/design_system/layout/scale_down';
import { sendApproxUsd } from '#/design_system/payment/send_approx_usd';
import { IncomingPaymentMessages } from '#/l10n/incoming_payment_messages';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import { swapAmountText } from '../parts/swap_amount_text';
import type { SwapDenomination } from '../unified_swap_fields';
import type { UnifiedSwapState } from '../unified_swap_state';
import styles from './unit_switch.module.css';

interface UnitSwitchProps {
  readonly state: UnifiedSwapState;
  readonly onChanged: (denomination: SwapDenomination) => void;
}

/** The amount to pay in the other unit, and the way to that one. */
export function UnitSwitch({ state, onChanged }: UnitSwitchProps) {
  const { amountDenomination, amountSide, from } = state;
  const isFiat = amountDenomination === 'fiat';
  const text = equivalentOf(state);
  const equivalent = (
    <ScaleDown>
      <bdi dir="ltr">{text}</bdi>
    </ScaleDown>
  );
  // While the receiving side is typed, the equivalent is plain text and no change of unit is
  // offered.
  if (amountSide === 'receive') {
    return <span className={styles.value}>{equivalent}</span>;
  }
  // The label names where a tap leads, not what is set: under `fiat` it names the coin, and the
  // tap passes `crypto`.
  const label = isFiat
    ? SwapFormMessages.xSwapSwitchToCoin(from.displayTicker)
    : SwapFormMessages.typeInDollars;
  return (
    <button
      type="button"
      className={styles.switch}
      title={label}
      aria-label={`${text}. ${label}`}
      data-key="swap_denom_toggle"
      data-flips
      data-ripple
      onClick={() => onChanged(isFiat ? 'crypto' : 'fiat')}
    >
      {equivalent}
      <SwapVerticalIcon size={14} className={styles.icon} />
    </button>
  );
}

/**
 * A missing value is written as zero, so the line never stays blank.
 */
function equivalentOf({ amountDenomination, from, fromCryptoAtomic, fromUsdValue }: UnifiedSwapState) {
  if (amountDenomination === 'crypto') {
    return sendApproxUsd(fromUsdValue ?? 0);
  }
  return IncomingPaymentMessages.walletReceivedApprox(swapAmountText(fromCryptoAtomic ?? 0n, from));
}
