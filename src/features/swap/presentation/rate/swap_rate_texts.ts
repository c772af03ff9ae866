import { AmountFormatter } from '#/core/money/amount_formatter';
import { FiatFormatter } from '#/core/money/fiat_formatter';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { swapFormattingAsset } from '#/core/swaps/swap_formatting_asset';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import { SwapReviewMessages } from '#/l10n/swap_review_messages';
import { SwapSummaryCard } from '../swap_summary_card';
import type { UnifiedSwapState } from '../unified_swap_state';

/** A bridge fee below this part of the amount isn't worth a word. */
const leastFeeShare = 0.01;

/** What a unit brings by the quote that is selected: "1 BTC ≈ 15.25 ETH". Null while there is none. */
export function quotedRateText({ amountAtomic, from, selectedQuote, to }: UnifiedSwapState): string | null {
  const [paid, received] = [unitsOf(amountAtomic, from), unitsOf(selectedQuote?.amountTo ?? null, to)];
  return paid > 0 && received > 0 ? rateLine(from, received / paid, to) : null;
}

/** The same by the prices of both sides. Null when one is unknown. */
export function marketRateText(state: UnifiedSwapState): string | null {
  const { from, to } = state;
  const [paid, received] = [from, to].map((asset) => state.usdValueOf(unitOf(asset), asset));
  return paid && received ? rateLine(from, paid / received, to) : null;
}

/** "1.5%" of the amount, when it is worth a word. */
export function bridgeFeeShareText(share: number | null): string | null {
  return share !== null && share >= leastFeeShare ? SwapSummaryCard.formatFeeShare(share) : null;
}

/** What the wallet's own deposit costs on its network. Null when the quote names nothing. */
export function depositFeeText(state: UnifiedSwapState): string | null {
  const { depositFeeFigure: figure, depositFeeIsHigh, depositFeeShare, depositFeeUsd } = state;
  if (figure === null) {
    return null;
  }
  if (depositFeeUsd === null) {
    return SwapReviewMessages.xSwapDepositFeeLine(figure);
  }
  const dollars = FiatFormatter.usd(depositFeeUsd);
  return depositFeeIsHigh && depositFeeShare !== null
    ? SwapReviewMessages.xSwapDepositFeeLineHigh(
        figure,
        dollars,
        SwapSummaryCard.formatFeeShare(depositFeeShare),
      )
    : SwapReviewMessages.xSwapDepositFeeLineUsd(figure, dollars);
}

function rateLine(from: SwapAsset, rate: number, to: SwapAsset): string {
  return SwapFormMessages.xSwapRateLine(
    from.displayTicker,
    SwapSummaryCard.formatRate(rate),
    to.displayTicker,
  );
}

function unitsOf(amount: bigint | null, asset: SwapAsset): number {
  return amount === null ? 0 : AmountFormatter.toDouble(amount, swapFormattingAsset(asset));
}

function unitOf(asset: SwapAsset): bigint {
  return 10n ** BigInt(swapFormattingAsset(asset).decimals);
}
