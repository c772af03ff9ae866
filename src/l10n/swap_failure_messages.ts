/** Why a swap has no quote, can't begin or can't go on. */
export const SwapFailureMessages = {
  // The percent sign is in the template, so `percent` comes bare, while the two values bring their
  // own currency. With '$90', '$100' and '10' it reads: as little as $90 for ETH worth about $100,
  // 10% less. ETH is fixed in the wording, so this fits no other coin.
  xSwapBridgeBelowMarket: (received: string, marketValue: string, percent: string) =>
    `You could get as little as ${received} for ETH worth about ${marketValue} at the market price: ${percent}% less, before the bridge's fee. Deposit anyway only if that is fine with you.`,
  // The order of arguments matters: first what the provider asks now, then what the user agreed
  // to. Both need their unit, since none is added.
  xSwapDepositAmountChanged: (asked: string, reviewed: string) =>
    `The provider asks for ${asked}. You reviewed ${reviewed}.`,

  // Quotes
  noProvider: 'No provider supports this pair right now.',
  noReceiveAmount: 'No provider quotes this pair by the amount you receive. Type the amount to pay instead.',
  noFixedRate: 'No fixed-rate quote for this pair. Switch to a floating rate.',
  noFloatingRate: 'No floating-rate quote for this pair. Switch to a fixed rate.',
  noQuote: 'No provider can quote this pair right now. Try a different amount or pair.',
  pairUnavailable: "This pair isn't available right now.",
  quoteExpired: 'Swap quote expired; fetching a new one',
  quoteForOtherAmount: 'This quote was made for another amount; fetching a new one',

  // Funds
  notEnough: (ticker: string) => `Not enough ${ticker} for this swap`,
  // `fee` is a bare figure, because the ticker is added after it. 'BTC' and '0.0001' give "plus
  // the 0.0001 BTC fee", so this suits only a fee paid in the coin being swapped.
  notEnoughWithFee: (ticker: string, fee: string) =>
    `Not enough ${ticker} for this swap plus the ${fee} ${ticker} fee`,
  // The fee alone is the obstacle here, not the amount to swap. Again `fee` comes without a unit.
  notEnoughForFee: (ticker: string, fee: string) =>
    `Not enough ${ticker} to cover the network fee. You need ${fee} ${ticker}.`,
  // For a token whose network fee is paid in another coin: 'ETH' and 'USDC' give "Not enough ETH
  // to cover the USDC network fee". Swapping the arguments would name the wrong coin to top up.
  notEnoughForTokenFee: (native: string, token: string) =>
    `Not enough ${native} to cover the ${token} network fee`,
  // Names the coin that is held up; `recentFundsConfirming` says the same without a ticker.
  stillConfirming: (ticker: string) =>
    `Some of your ${ticker} is still confirming. Try again in a few minutes.`,
  recentFundsConfirming: 'Funds from a recent transaction are still confirming. Try again in a few minutes.',

  // Orders
  invalidRefundAddress: (ticker: string) => `Not a valid ${ticker} refund address`,
  notStarted: 'Could not start this swap',
  notStored:
    "This swap couldn't be saved on your device, so nothing was sent. Free some space, then try again.",
  needsMemo:
    "This deposit needs a memo or tag that the wallet can't attach, so nothing was sent. Cancel this swap and pick another provider.",
  providerNeedsMemo:
    "The provider needs a memo or tag on this deposit, and the wallet can't add one to a transfer, so nothing was sent. Cancel this swap and pick another provider.",
  // The new, lower payout comes first and the reviewed one second, both with their units.
  paysLess: (now: string, reviewed: string) => `You would receive ${now}. You reviewed ${reviewed}.`,
  // Takes the name of a network rather than a ticker, since one ticker can exist on several
  // networks.
  wrongDepositAddress: (network: string) =>
    `The provider's deposit address isn't one for ${network}. Pick another provider.`,
  noAmountToSend:
    "The provider's order names no amount the wallet can send, so nothing was sent. Cancel this swap and pick another provider.",
  watchEnded: 'Timed out waiting for the swap. Tap refresh to retry.',
} as const;
