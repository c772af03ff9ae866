/*
 * Picks one label for the form's button by testing the state in a fixed order, where the first
 * match wins. The order is the rule to keep: fee, waiting, amount, balance, limits, quotes, then
 * the addresses. It only reads the state and changes nothing.
 */
import { nativeAsset } from '#/core/assets/native_asset';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import { SwapReviewMessages } from '#/l10n/swap_review_messages';
import type { UnifiedSwapState } from '../unified_swap_state';

/**
 * What the form's button says: how it goes on, or what is missing.
 *
 * @param isPending The typed amount isn't in the state yet.
 */
export function swapContinueLabel(state: UnifiedSwapState, isPending: boolean): string {
  const { coin, from } = state;
  // A pending amount holds back only swaps paid from outside; one paid by the wallet keeps its
  // review label while it can be confirmed.
  const mustWait = isPending && state.isPaidFromOutside;
  if ((state.canConfirm && !mustWait) || !state.isSyncSettled) {
    return SwapReviewMessages.reviewTitle;
  }
  if (state.lacksNativeForFee) {
    return SwapFormMessages.xSwapCtaAddFee(nativeAsset(coin).ticker);
  }
  if (isPending || state.quoting) {
    return SwapFormMessages.gettingQuotes;
  }
  // Whoever types "0.02" begins with nothing, for which nobody is asked.
  if (!state.typedAtomic) {
    return SwapFormMessages.enterAmount;
  }
  if (state.insufficientBalance) {
    return SwapFormMessages.xSwapCtaNotEnough(from.displayTicker);
  }
  if (state.amountBelowMin) {
    return SwapFormMessages.belowMinimum;
  }
  if (state.amountAboveMax) {
    return SwapFormMessages.aboveMaximum;
  }
  // Tested after the limits, so that an amount outside of them gets the more exact reason.
  if (!state.hasUsableQuote) {
    return SwapFormMessages.noQuotes;
  }
  return state.destinationValid ? refundLabel(state) : destinationLabel(state);
}

function refundLabel({ refundAddress, refundNeedsTransparentZcash, refundValid }: UnifiedSwapState): string {
  // Comes up when the swap can't be confirmed though none of the tests before has found a reason.
  if (refundValid) {
    return SwapReviewMessages.reviewTitle;
  }
  if (refundAddress.trim() === '') {
    return SwapFormMessages.addRefundAddress;
  }
  return refundNeedsTransparentZcash
    ? SwapFormMessages.useTransparentAddress
    : SwapFormMessages.checkRefundAddress;
}

function destinationLabel(state: UnifiedSwapState): string {
  if (state.destinationAddress.trim() === '') {
    return SwapFormMessages.xSwapCtaAddAddress(state.to.displayTicker);
  }
  // Null means that there is no verdict yet, so only a plain false is reported as wrong.
  if (state.destinationAddressOk === false) {
    return SwapFormMessages.checkAddress;
  }
  return state.destinationNeedsTransparentZcash
    ? SwapFormMessages.useTransparentAddress
    : SwapFormMessages.addMemo;
}
