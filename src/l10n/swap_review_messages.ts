/** What people read before they confirm a swap. */
export const SwapReviewMessages = {
  xSwapDepositFeeAbout: (fee: string) => `About ${fee}`,
  xSwapDepositFeeHigh: (percent: string) =>
    `Network fees come to ${percent} of what you're sending. They cost about the same for any amount, so a larger swap pays less of them in proportion.`,
  xSwapDepositFeeLine: (fee: string) => `Plus about ${fee} in network fees`,
  xSwapDepositFeeLineHigh: (fee: string, fiat: string, percent: string) =>
    `Plus about ${fee} (${fiat}) in network fees, ${percent} of this swap`,
  xSwapDepositFeeLineUsd: (fee: string, fiat: string) => `Plus about ${fee} (${fiat}) in network fees`,
  xSwapReviewPairSemantics: (from: string, to: string) => `You're swapping ${from} for ${to}`,
  youAreSwapping: "You're swapping",
  rate: 'Rate',
  estimatedArrival: 'Estimated arrival',
  bridgeFee: 'Bridge fee',
  networkFee: 'Network fee',
  to: 'To',
  thisWallet: 'This wallet',
  confirm: 'Confirm swap',
  depositAnyway: 'Deposit anyway',
  moonPayTerms: "Swap provided by MoonPay. MoonPay's Swap Terms of Use apply.",
  moonPayTermsLink: 'MoonPay Swap Terms of Use',
  linkNotOpened: "Couldn't open that link.",
  reviewTitle: 'Review swap',
} as const;
