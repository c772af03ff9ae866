/*
 * Picks the text of the review button from the state's blocker, which names the one thing that
 * stands in the way. A failed price and missing ZANO are told apart further, by the failure and by
 * isFeeLocked. The form shows the result on the button and also speaks it when enter is pressed
 * too early.
 */
import { nativeAsset } from '#/core/assets/native_asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import type { Failure } from '#/core/error/failures';
import { HomeMessages } from '#/l10n/home_messages';
import { PrivatePayMessages } from '#/l10n/private_pay_messages';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import { PrivatePayQuoteFailure } from '../../domain/private_pay_quote';
import type { PrivatePayState } from '../private_pay_state';

/** What the form's button says: what it does, or what is missing. */
export function privatePayReviewLabel({ blocker, isFeeLocked, quoteFailure }: PrivatePayState): string {
  const texts = PrivatePayMessages;
  // There is no default on purpose of the types: with strict null checks, a blocker added without
  // a case here fails to compile, because the function could end without a string.
  switch (blocker) {
    case 'none':
      return texts.review;
    case 'recipient':
      return texts.addRecipient;
    case 'refused':
      return texts.cannotBePaid;
    case 'token':
      return texts.chooseToken;
    case 'amount':
      return texts.enterAmount;
    case 'quoting':
      return texts.gettingPrice;
    case 'quoteFailed':
      return noPriceLabel(quoteFailure);
    case 'balance':
      return texts.checkingBalance;
    case 'tdusd':
      return SwapFormMessages.xSwapCtaNotEnough(VerifiedAssets.tdUsd.ticker);
    case 'zano':
      // The condition picks the message function, which is then called with the ticker, so both
      // messages have to take the same argument.
      return (isFeeLocked ? HomeMessages.lockedAmountsLocked : SwapFormMessages.xSwapCtaAddFee)(
        nativeAsset(CoinType.zano).ticker,
      );
  }
}

function noPriceLabel(failure: Failure | null): string {
  // Any other failure, and none at all, says only that there is no price yet, since it is no
  // verdict on the payment.
  if (!(failure instanceof PrivatePayQuoteFailure)) {
    return PrivatePayMessages.noPriceYet;
  }
  switch (failure.refusal) {
    case 'belowMinimum':
      return PrivatePayMessages.belowMinimum;
    case 'aboveMaximum':
      return PrivatePayMessages.overLimit;
    // Refusals that aren't about the size of the amount share the general text.
    default:
      return PrivatePayMessages.cannotBePaid;
  }
}
