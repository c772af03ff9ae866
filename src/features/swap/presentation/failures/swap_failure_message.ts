/*
 * Finds the sentence for a failure by testing its kind from top to bottom, and the first match
 * returns. The kinds handled here need words or amounts that belong to swaps; the others fall
 * through to the failure's own localized message. Amounts the user has to compare are written with
 * all their decimals.
 */
import { nativeAsset } from '#/core/assets/native_asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import type { CoinType } from '#/core/coins/coin_type';
import { exactAmountText } from '#/core/error/exact_amount_text';
import { type Failure, ValidationFailure } from '#/core/error/failures';
import { NativeFeeShortfallFailure } from '#/core/error/native_fee_shortfall';
import { AmountFormatter } from '#/core/money/amount_formatter';
import { FiatFormatter } from '#/core/money/fiat_formatter';
import { SwapFailureMessages } from '#/l10n/swap_failure_messages';
import { BridgeDepositBelowMarketFailure } from '../../domain/bridge/bridge_deposit_failures';
import { SwapDepositAmountChangedFailure } from '../../domain/orders/swap_deposit_amount_changed_failure';
import { SwapPayoutChangedFailure } from '../../domain/orders/swap_payout_changed_failure';
import { swapExactAmount } from './swap_exact_amount';

/** What people read when a swap from a wallet of this coin goes wrong. */
export function swapFailureMessage(failure: Failure, coin: CoinType): string {
  if (failure instanceof NativeFeeShortfallFailure) {
    // The ticker comes from the wallet's coin, the missing amount from the failure's asset. Null
    // means that the amount isn't known, and then the second sentence is left out.
    const { asset, missing } = failure;
    const sentence = `Not enough ${nativeAsset(coin).ticker} to cover the network fee.`;
    return missing === null ? sentence : `${sentence} You need ${exactAmountText(missing, asset)}.`;
  }
  // Goes by the field, so other validation failures pass on to the general message at the end.
  if (failure instanceof ValidationFailure && failure.field === 'depositExtraId') {
    return SwapFailureMessages.providerNeedsMemo;
  }
  // The present amount goes first, the reviewed one second. Both are bigints in the same asset, so
  // the compiler would not notice a swap of the two.
  if (failure instanceof SwapPayoutChangedFailure) {
    const { asset, now, reviewed } = failure.payout;
    return SwapFailureMessages.paysLess(swapExactAmount(now, asset), swapExactAmount(reviewed, asset));
  }
  if (failure instanceof SwapDepositAmountChangedFailure) {
    // Rounded amounts could look equal here: 1,000.000001 and 1,000 differ only in the sixth
    // decimal. If the order's amount can't be agreed to, no numbers are shown.
    const { asset, canBeAgreedTo, orderAmount, reviewedAmount } = failure;
    return canBeAgreedTo
      ? SwapFailureMessages.xSwapDepositAmountChanged(
          swapExactAmount(orderAmount, asset),
          swapExactAmount(reviewedAmount, asset),
        )
      : SwapFailureMessages.noAmountToSend;
  }
  if (failure instanceof BridgeDepositBelowMarketFailure) {
    const { bridgeValue, gapPercent, marketValue } = failure;
    return SwapFailureMessages.xSwapBridgeBelowMarket(
      usdcInDollars(bridgeValue),
      usdcInDollars(marketValue),
      `${gapPercent}`,
    );
  }
  return failure.localizedMessage();
}

/**
 * Takes one USDC as one dollar and reads the amount with that token's decimals: 960_000_000n
 * becomes 960 and then "$960.00". The number is a floating one, so it is for reading and not for
 * further sums.
 */
function usdcInDollars(amount: bigint): string {
  return FiatFormatter.usd(AmountFormatter.toDouble(amount, VerifiedAssets.usdcOnEthereum));
}
