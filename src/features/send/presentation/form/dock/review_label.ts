import { nativeAsset } from '#/core/assets/native_asset';
import { HomeMessages } from '#/l10n/home_messages';
import { SendMessages } from '#/l10n/send_messages';
import { SwapMessages } from '#/l10n/swap_messages';
import type { SendState } from '../../send_state';

/** What the call to action says: what is still missing, or that the review comes next. */
export function reviewLabel(state: SendState): string {
  const { aliasStatus, asset, coin, lockedShortage, reviewBlocker } = state;
  const native = nativeAsset(coin);
  if (lockedShortage) {
    return HomeMessages.lockedAmountsLocked(lockedShortage.asset.ticker);
  }
  switch (reviewBlocker) {
    case null:
      return SendMessages.review;
    case 'insufficientFee':
      return asset.id === native.id
        ? SwapMessages.xSwapCtaNotEnough(native.ticker)
        : SwapMessages.xSwapCtaAddFee(native.ticker);
    case 'feeShortfall':
      return SwapMessages.xSwapCtaAddFee(native.ticker);
    case 'amountEmpty':
    case 'amountNotPositive':
      return SendMessages.enterAmount;
    case 'amountInvalid':
      return SendMessages.checkAmount;
    case 'insufficientBalance':
      return SwapMessages.xSwapCtaNotEnough(asset.ticker);
    case 'addressEmpty':
      return SendMessages.addRecipient;
    case 'aliasUnresolved':
      return aliasStatus === 'resolving' ? SendMessages.findingAlias : SendMessages.checkAlias;
  }
}
