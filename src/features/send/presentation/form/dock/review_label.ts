/*
 * Picks the words for an obstacle that the state has already worked out; nothing is checked here.
 */
import { nativeAsset } from '#/core/assets/native_asset';
import { HomeMessages } from '#/l10n/home_messages';
import { SendMessages } from '#/l10n/send_messages';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import type { SendState } from '../../send_state';

/** What the call to action says: what is still missing, or that the review comes next. */
export function reviewLabel(state: SendState): string {
  const { aliasStatus, asset, coin, lockedShortage, reviewBlocker } = state;
  const native = nativeAsset(coin);
  // Goes before the switch, so that money which is there but locked is not reported as missing.
  if (lockedShortage) {
    return HomeMessages.lockedAmountsLocked(lockedShortage.asset.ticker);
  }
  // There is no default on purpose of the types: under strict null checks a blocker without a case
  // won't compile.
  switch (reviewBlocker) {
    case null:
      return SendMessages.review;
    case 'insufficientFee':
      // Sending all 2 of 2 ZANO leaves too little ZANO; sending tdUSD, the user has to add ZANO.
      return asset.id === native.id
        ? SwapFormMessages.xSwapCtaNotEnough(native.ticker)
        : SwapFormMessages.xSwapCtaAddFee(native.ticker);
    case 'feeShortfall':
      return SwapFormMessages.xSwapCtaAddFee(native.ticker);
    case 'amountEmpty':
    case 'amountNotPositive':
      return SendMessages.enterAmount;
    case 'amountInvalid':
      return SendMessages.checkAmount;
    case 'insufficientBalance':
      return SwapFormMessages.xSwapCtaNotEnough(asset.ticker);
    case 'addressEmpty':
      return SendMessages.addRecipient;
    case 'aliasUnresolved':
      return aliasStatus === 'resolving' ? SendMessages.findingAlias : SendMessages.checkAlias;
  }
}
