/*
 * Lists the terms of a swap under review as rows, leaving out those that have nothing to tell.
 * `SwapTermsCard` takes the provider's terms from `quote` and the destination, memo and rate from
 * `state`. Its last row comes from `NetworkFee`, which shows either Zano's fixed fee or the
 * estimated fee of the deposit, or nothing when there is no estimate.
 */
import { nativeAsset } from '#/core/assets/native_asset';
import { usdValueOf } from '#/core/assets/usd_value_of';
import { CoinType } from '#/core/coins/coin_type';
import { amountText } from '#/core/money/amount_text';
import { ZanoProtocol } from '#/core/money/coin_protocol';
import { FigureWithApprox } from '#/design_system/figures/figure_with_approx';
import { sendApproxUsd } from '#/design_system/payment/send_approx_usd';
import { SendInfoCard } from '#/design_system/payment/send_info_card';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import { SwapOrderMessages } from '#/l10n/swap_order_messages';
import { SwapReviewMessages } from '#/l10n/swap_review_messages';
import type { ProviderQuote } from '../../domain/quotes/provider_quote';
import { bridgeFeeShareText, quotedRateText } from '../rate/swap_rate_texts';
import type { UnifiedSwapState } from '../unified_swap_state';

interface SwapTermsCardProps {
  readonly state: UnifiedSwapState;
  readonly quote: ProviderQuote;
}

/** At which terms, and by whom. */
export function SwapTermsCard({ state, quote }: SwapTermsCardProps) {
  const { destinationMemo, memoRequired, paysOut } = state;
  const rate = quotedRateText(state);
  const bridgeFee = bridgeFeeShareText(quote.bridgeFeeShare);
  // Shown only if the swap pays out to an address and a memo is required there, so a leftover memo
  // that doesn't apply isn't presented as part of the swap. A memo of blanks trims to an empty
  // string, which is falsy and drops the row.
  const memo = paysOut && memoRequired ? destinationMemo.trim() : '';
  // The row for this wallet shares its `viewKey` with the destination card of the review;
  // `paysOut` decides both, so just one of them is on the screen. `bdi` keeps names, memos and
  // figures from being reordered in a right-to-left language. The arrival time is compared with
  // null, so zero minutes would still be shown.
  return (
    <SendInfoCard>
      {!paysOut && (
        <SendInfoRow label={SwapReviewMessages.to} viewKey="swap_review_destination">
          {SwapReviewMessages.thisWallet}
        </SendInfoRow>
      )}
      {memo && (
        <SendInfoRow label={SwapOrderMessages.memo} viewKey="swap_review_memo">
          <bdi>{memo}</bdi>
        </SendInfoRow>
      )}
      {rate && (
        <SendInfoRow label={SwapReviewMessages.rate}>
          <bdi dir="ltr">{rate}</bdi>
        </SendInfoRow>
      )}
      <SendInfoRow label={SwapOrderMessages.provider}>
        <bdi>{quote.name}</bdi>
      </SendInfoRow>
      {quote.etaMinutes !== null && (
        <SendInfoRow label={SwapReviewMessages.estimatedArrival}>
          <bdi dir="ltr">{SwapFormMessages.xSwapSummaryArrivalValue(quote.etaMinutes)}</bdi>
        </SendInfoRow>
      )}
      <SendInfoRow label={SwapFormMessages.rateType}>
        {quote.isFloating ? SwapFormMessages.float : SwapFormMessages.fixed}
      </SendInfoRow>
      {bridgeFee && (
        <SendInfoRow label={SwapReviewMessages.bridgeFee} viewKey="swap_review_bridge_fee">
          {bridgeFee}
        </SendInfoRow>
      )}
      <NetworkFee state={state} />
    </SendInfoCard>
  );
}

/** What the swap's own transaction costs, where that is known beforehand. */
function NetworkFee({ state }: { state: UnifiedSwapState }) {
  const { depositFeeFigure, depositFeeUsd, nativeQuote, usdPrices } = state;
  // A native quote has a constant fee, so it is known exactly and needs no estimate; the deposit
  // fee fields of the state are not looked at in this case.
  if (nativeQuote) {
    const fee = { asset: nativeAsset(CoinType.zano), total: ZanoProtocol.feeAtomic };
    // Null when no dollar value can be given. The row then stays and only the approximate figure
    // goes, because the fee itself is still known.
    const dollars = usdValueOf(fee, usdPrices);
    return (
      <SendInfoRow label={SwapReviewMessages.networkFee} viewKey="swap_review_fee">
        <FigureWithApprox
          figure={amountText(fee.total, fee.asset)}
          approx={dollars === null ? null : sendApproxUsd(dollars)}
        />
      </SendInfoRow>
    );
  }
  // Here the fee is an estimate, and its text says "about". Without a figure the whole row is left
  // out, as no amount could be named; without a dollar value only the approximation is.
  return (
    depositFeeFigure && (
      <SendInfoRow label={SwapReviewMessages.networkFee} viewKey="swap_review_deposit_fee">
        <FigureWithApprox
          figure={SwapReviewMessages.xSwapDepositFeeAbout(depositFeeFigure)}
          approx={depositFeeUsd === null ? null : sendApproxUsd(depositFeeUsd)}
        />
      </SendInfoRow>
    )
  );
}
