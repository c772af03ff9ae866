/*
 * Asks for a refund address, folded into a button until it is needed or wanted. The address and
 * the checks on it live in the bloc's state; only whether the field is open is kept here. Opening
 * goes one way, as nothing in this component closes the field again. One note at most stands below
 * it.
 */
import { useState } from 'react';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import type { SwapScreenProps } from '../swap_screen_props';
import { UnifiedSwapRefundChanged } from '../unified_swap_event';
import type { UnifiedSwapState } from '../unified_swap_state';
import { FieldNote } from './field_note';
import styles from './swap_refund_field.module.css';
import { SwapTextField } from './swap_text_field';

/** Where the coins go back to when a swap fails that somebody pays from outside. */
export function SwapRefundField({ state, add }: SwapScreenProps) {
  const { refundAddress, refundRequired } = state;
  // An address that was entered before also counts, so that it is not hidden behind the button
  // when the component mounts again.
  const isNeeded = refundAddress !== '' || refundRequired;
  // The initial value counts for the first render only; a need that comes up later is handled just
  // below.
  const [isOpen, setIsOpen] = useState(isNeeded);
  // Once open it stays: the provider that asks for it can be another one in a moment.
  if (isNeeded && !isOpen) {
    // Set during the render, not in an effect: React renders again at once, so the button doesn't
    // flash up first. The check for !isOpen is what keeps this from looping.
    setIsOpen(true);
  }
  if (!isOpen) {
    return (
      <button
        type="button"
        className={styles.add}
        data-key="swap_add_refund"
        data-ripple
        onClick={() => setIsOpen(true)}
      >
        {SwapFormMessages.addRefund}
      </button>
    );
  }
  return (
    <div>
      <SwapTextField
        value={refundAddress}
        hint={refundRequired ? SwapFormMessages.refundAddressRequired : SwapFormMessages.refundAddress}
        isAddress
        enterKeyHint="done"
        viewKey="swap_refund_field"
        onChanged={(address) => add(new UnifiedSwapRefundChanged({ address }))}
      />
      <RefundNote state={state} />
    </div>
  );
}

/**
 * The first match wins: an address that fails the check, then one of the wrong kind, then the
 * quiet word that the provider requires one. So an error replaces the requirement.
 */
function RefundNote({ state }: { state: UnifiedSwapState }) {
  const { from, refundAddressOk, refundNeedsTransparentZcash, refundRequired, selectedQuote } = state;
  const [ticker, provider] = [from.displayTicker, selectedQuote?.name ?? ''];
  if (refundAddressOk === false) {
    return (
      <FieldNote tone="error" viewKey="swap_refund_invalid">
        {SwapFormMessages.xSwapInvalidAddress(ticker)}
      </FieldNote>
    );
  }
  if (refundNeedsTransparentZcash) {
    return (
      <FieldNote tone="error" viewKey="swap_refund_transparent_zec">
        {SwapFormMessages.xSwapTransparentZecOnly(provider)}
      </FieldNote>
    );
  }
  // Gives false when no refund address is required, which React renders as nothing.
  return (
    refundRequired && (
      <FieldNote tone="quiet" viewKey="swap_refund_required">
        {SwapFormMessages.xSwapRefundRequiredBy(provider, ticker)}
      </FieldNote>
    )
  );
}
