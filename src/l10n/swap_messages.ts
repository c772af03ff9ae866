/*
 * Gathers the swap texts that need a value put in, from the form and its quotes through the
 * deposit to the stages of an order. Many of these keys also stand in `SwapFormMessages`,
 * `SwapFailureMessages` or `SwapOrderMessages` with the same wording, so a change to one of them
 * has to be made in both places to keep the texts alike. The wording of deposit fees and the
 * review sentence are found only here. Apart from `xSwapQuotes`, which uses `plural`, each
 * function just fills a template.
 */
import { plural } from './plural';

export const SwapMessages = {
  xSwapBalance: (amount: string) => `Balance ${amount}`,
  xSwapBridgeBelowMarket: (received: string, marketValue: string, percent: string) =>
    `You could get as little as ${received} for ETH worth about ${marketValue} at the market price: ${percent}% less, before the bridge's fee. Deposit anyway only if that is fine with you.`,
  xSwapBridgeFeeIncluded: (fee: string) => `Includes a ${fee} bridge fee`,
  xSwapCtaAddAddress: (ticker: string) => `Add the ${ticker} address`,
  xSwapCtaAddFee: (ticker: string) => `Add ${ticker} for the fee`,
  xSwapCtaNotEnough: (ticker: string) => `Not enough ${ticker}`,
  xSwapDepositAmountChanged: (asked: string, reviewed: string) =>
    `The provider asks for ${asked}. You reviewed ${reviewed}.`,
  // The bare estimate, for a place whose label already says that it is a fee.
  xSwapDepositFeeAbout: (fee: string) => `About ${fee}`,
  // Unlike in `xSwapBridgeBelowMarket`, no percent sign is added, so `percent` must carry it:
  // '12%' gives "Network fees come to 12% of what you're sending".
  xSwapDepositFeeHigh: (percent: string) =>
    `Network fees come to ${percent} of what you're sending. They cost about the same for any amount, so a larger swap pays less of them in proportion.`,
  // The plainest of three fee lines, for when no fiat value is known. "Plus" tells the user that
  // the fee comes on top of the amount sent.
  xSwapDepositFeeLine: (fee: string) => `Plus about ${fee} in network fees`,
  // Adds the share of the swap to the fiat value, for fees that are high against the amount.
  // '0.002 ETH', '$6' and '12%' give "Plus about 0.002 ETH ($6) in network fees, 12% of this
  // swap"; the percent sign again comes with the argument.
  xSwapDepositFeeLineHigh: (fee: string, fiat: string, percent: string) =>
    `Plus about ${fee} (${fiat}) in network fees, ${percent} of this swap`,
  // The middle form, with a fiat value but no share.
  xSwapDepositFeeLineUsd: (fee: string, fiat: string) => `Plus about ${fee} (${fiat}) in network fees`,
  xSwapDepositNetworkOnly: (network: string) =>
    `Send only over ${network}. Coins sent on another network are lost.`,
  xSwapDepositSendAmount: (amount: string) => `Send ${amount}`,
  xSwapDepositSendTo: (amount: string, network: string) => `Send ${amount} on ${network}`,
  xSwapDestinationHintTicker: (ticker: string) => `External ${ticker} address`,
  xSwapInvalidAddress: (ticker: string) => `Not a valid ${ticker} address`,
  xSwapMaxHint: (amount: string, ticker: string) => `Maximum ${amount} ${ticker}`,
  xSwapMinHint: (amount: string, ticker: string) => `Minimum ${amount} ${ticker}`,
  xSwapNoAssetsFor: (query: string) => `No assets match “${query}”`,
  xSwapPayoutMemoUnsupported: (provider: string, ticker: string) =>
    `${provider} can't add a memo or tag to the ${ticker} payout. Use an address that doesn't need one.`,
  xSwapQuotes: (count: number) => plural(count, { one: '1 quote', other: `${count} quotes` }),
  xSwapRateLine: (fromTicker: string, rate: string, toTicker: string) =>
    `1 ${fromTicker} ≈ ${rate} ${toTicker}`,
  xSwapRefundRequiredBy: (provider: string, ticker: string) =>
    `${provider} needs a ${ticker} address to return funds to if the swap fails.`,
  // `from` is what the user gives and `to` what they get, the same order as in
  // `xSwapStageExchangingBody`.
  xSwapReviewPairSemantics: (from: string, to: string) => `You're swapping ${from} for ${to}`,
  xSwapRowBridgeFee: (fee: string) => `${fee} bridge fee`,
  xSwapStageConfirmingBody: (network: string) =>
    `Your deposit arrived. Waiting for it to confirm on ${network}.`,
  xSwapStageExchangingBody: (from: string, to: string) => `Converting your ${from} into ${to}.`,
  xSwapStageSendingBody: (ticker: string, network: string) => `Sending your ${ticker} out over ${network}.`,
  xSwapSummaryArrivalValue: (minutes: number) => `~${minutes} min`,
  xSwapSwitchToCoin: (ticker: string) => `Type the amount in ${ticker}`,
  xSwapTransparentZecOnly: (provider: string) =>
    `${provider} only works with transparent Zcash addresses, the ones starting with t.`,
} as const;
