import { nativeAsset } from '#/core/assets/native_asset';
import { SwapMessages } from '#/l10n/swap_messages';
import { SwapScreenMessages } from '#/l10n/swap_screen_messages';
import type { UnifiedSwapState } from '../unified_swap_state';

/**
 * What the form's button says: how it goes on, or what is missing.
 *
 * @param isPending The typed amount isn't in the state yet.
 */
export function swapContinueLabel(state: UnifiedSwapState, isPending: boolean): string {
  const { coin, from } = state;
  const mustWait = isPending && state.isPaidFromOutside;
  if ((state.canConfirm && !mustWait) || !state.isSyncSettled) {
    return SwapScreenMessages.reviewTitle;
  }
  if (state.lacksNativeForFee) {
    return SwapMessages.xSwapCtaAddFee(nativeAsset(coin).ticker);
  }
  if (isPending || state.quoting) {
    return SwapScreenMessages.gettingQuotes;
  }
  if (state.typedAtomic === null) {
    return SwapScreenMessages.enterAmount;
  }
  if (state.insufficientBalance) {
    return SwapMessages.xSwapCtaNotEnough(from.displayTicker);
  }
  if (state.amountBelowMin) {
    return SwapScreenMessages.belowMinimum;
  }
  if (state.amountAboveMax) {
    return SwapScreenMessages.aboveMaximum;
  }
  if (!state.hasUsableQuote) {
    return SwapScreenMessages.noQuotes;
  }
  return state.destinationValid ? refundLabel(state) : destinationLabel(state);
}

function refundLabel({ refundAddress, refundNeedsTransparentZcash, refundValid }: UnifiedSwapState): string {
  if (refundValid) {
    return SwapScreenMessages.reviewTitle;
  }
  if (refundAddress.trim() === '') {
    return SwapScreenMessages.addRefundAddress;
  }
  return refundNeedsTransparentZcash
    ? SwapScreenMessages.useTransparentAddress
    : SwapScreenMessages.checkRefundAddress;
}

function destinationLabel(state: UnifiedSwapState): string {
  if (state.destinationAddress.trim() === '') {
    return SwapMessages.xSwapCtaAddAddress(state.to.displayTicker);
  }
  if (state.destinationAddressOk === false) {
    return SwapScreenMessages.checkAddress;
  }
  return state.destinationNeedsTransparentZcash
    ? SwapScreenMessages.useTransparentAddress
    : SwapScreenMessages.addMemo;
}
