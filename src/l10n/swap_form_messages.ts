/*
 * Supplies the wording for the swap form and the pickers opened from it, for assets, wallets,
 * addresses, rate types and providers. Functions insert tickers, amounts and names exactly as
 * given, so formatting and rounding are done before the call. Only the count of quotes goes
 * through `plural`. The texts for one field come in several lengths, such as a short button label,
 * a hint and a full sentence, and the caller chooses the one that suits the place and the state of
 * the form.
 */
import { plural } from './plural';

/** What the swap form says, with all that is chosen on it: assets, wallets, addresses, rates and providers. */
export const SwapFormMessages = {
  // Only the word is added, so the amount has to include its ticker if one is to be shown.
  xSwapBalance: (amount: string) => `Balance ${amount}`,
  // Says that the fee is already part of the quoted figure. `xSwapRowBridgeFee` only names the
  // fee, without saying whether it is included.
  xSwapBridgeFeeIncluded: (fee: string) => `Includes a ${fee} bridge fee`,
  // The three `xSwapCta` texts name the next obstacle in a few words, short enough for a button;
  // fuller sentences, such as `xSwapRefundRequiredBy`, explain it elsewhere.
  xSwapCtaAddAddress: (ticker: string) => `Add the ${ticker} address`,
  xSwapCtaAddFee: (ticker: string) => `Add ${ticker} for the fee`,
  xSwapCtaNotEnough: (ticker: string) => `Not enough ${ticker}`,
  xSwapDestinationHintTicker: (ticker: string) => `External ${ticker} address`,
  // For an address that was typed and is wrong, while `xSwapCtaAddAddress` is for one that is
  // still absent.
  xSwapInvalidAddress: (ticker: string) => `Not a valid ${ticker} address`,
  // Here and in `xSwapMinHint` the ticker is added after the amount, so pass '0.5' and 'BTC' for
  // "Maximum 0.5 BTC". An amount that already has its unit would show it twice.
  xSwapMaxHint: (amount: string, ticker: string) => `Maximum ${amount} ${ticker}`,
  xSwapMinHint: (amount: string, ticker: string) => `Minimum ${amount} ${ticker}`,
  // The search text is shown between curly quotes as typed. With an empty query nothing would
  // stand between them; `noMatchingAssets` says it without a query.
  xSwapNoAssetsFor: (query: string) => `No assets match “${query}”`,
  // The ticker is that of the coin paid out, not the one sent, because the memo would belong to
  // the payout.
  xSwapPayoutMemoUnsupported: (provider: string, ticker: string) =>
    `${provider} can't add a memo or tag to the ${ticker} payout. Use an address that doesn't need one.`,
  // The other form is built from the count itself, so 0 there reads "0 quotes"; `noQuotes` is the
  // separate text for having none.
  xSwapQuotes: (count: number) => plural(count, { one: '1 quote', other: `${count} quotes` }),
  // `rate` is how much of the second coin one unit of the first brings: 'BTC', '15.2', 'ETH' reads
  // "1 BTC ≈ 15.2 ETH". Passing the inverse rate would turn the meaning round.
  xSwapRateLine: (fromTicker: string, rate: string, toTicker: string) =>
    `1 ${fromTicker} ≈ ${rate} ${toTicker}`,
  // The ticker is that of the coin being sent, since that is what comes back if the swap fails.
  xSwapRefundRequiredBy: (provider: string, ticker: string) =>
    `${provider} needs a ${ticker} address to return funds to if the swap fails.`,
  xSwapRowBridgeFee: (fee: string) => `${fee} bridge fee`,
  // Minutes are neither rounded nor turned into hours: 90 reads "~90 min" and 7.5 reads "~7.5
  // min".
  xSwapSummaryArrivalValue: (minutes: number) => `~${minutes} min`,
  // The counterpart of `typeInDollars`, for switching the amount field back from USD to the coin.
  xSwapSwitchToCoin: (ticker: string) => `Type the amount in ${ticker}`,
  // Names the provider that sets the limit, so the user can see that another provider may be a way
  // out.
  xSwapTransparentZecOnly: (provider: string) =>
    `${provider} only works with transparent Zcash addresses, the ones starting with t.`,
  title: 'Swap',
  modes: { swap: 'Swap', buy: 'Buy', sell: 'Sell' },
  loadFailure: 'Could not load the swap form.',
  synchronizing: 'Synchronizing…',
  copied: 'Copied',
  copy: (what: string) => `Copy: ${what}`,
  close: 'Close',

  // Rate types
  float: 'Float',
  fixed: 'Fixed',
  rateType: 'Rate type',
  aboutRateTypes: 'About rate types',
  floatExplained:
    'The rate follows the market until the swap completes. The final amount may differ slightly.',
  fixedExplained:
    'The amount is locked when you start the swap. You receive exactly this much. You can also type the amount to receive.',
  finalAmountFollowsMarket: 'The final amount follows the market until the swap completes.',
  exactAmount: 'You receive exactly this amount.',

  // The form
  amountToSwap: 'Amount to swap',
  amountToReceive: 'Amount to receive',
  typeThisAmount: 'Type this amount',
  typeInDollars: 'Type the amount in USD',
  depositAddressPromised: "We'll give you a deposit address",
  max: 'Max',
  swapDirection: 'Swap direction',
  marketRate: 'Market rate',
  decimalPoint: 'Decimal point',
  deleteDigit: 'Delete',
  enterAmount: 'Enter an amount',
  gettingQuotes: 'Getting quotes…',
  noQuotes: 'No quotes for this amount',
  belowMinimum: 'Below the minimum',
  aboveMaximum: 'Above the maximum',
  addRefundAddress: 'Add a refund address',
  checkRefundAddress: 'Check the refund address',
  useTransparentAddress: 'Use a transparent (t…) address',
  checkAddress: 'Check the address',
  addMemo: 'Add the memo / tag',

  // Addresses
  chooseRecipient: 'Choose from my wallets and contacts',
  clearAddress: 'Clear address',
  pasteAddress: 'Paste address',
  scanAddress: 'Scan address',
  addressOf: (ticker: string) => `${ticker} address`,
  memoTag: 'Memo / Tag',
  to: 'To',
  from: 'From',
  refundAddress: 'Refund address',
  refundAddressRequired: 'Refund address (required)',
  addRefund: '+ Add refund address',

  // Assets
  selectAsset: 'Select asset',
  searchAssets: 'Search coin or network',
  clearSearch: 'Clear search',
  yourAssets: 'Your assets',
  allAssets: 'All assets',
  noMatchingAssets: 'No matching assets',

  // Providers
  compareQuotes: 'Compare quotes',
  providers: 'Providers',
  providersUpdating: 'Providers · Updating…',
  bestRate: 'BEST RATE',
  floatingRate: 'Floating rate',
  fixedRate: 'Fixed rate',

  // Wallets
  sendFrom: 'Send from',
  receiveTo: 'Receive to',
  myWallets: 'My wallets',
  addressBook: 'Address book',
  externalWallet: 'External wallet',
  externalWalletNote: 'From an exchange or wallet outside this app',
  searchOrEnter: 'Search or enter',
  selectReceiver: 'Select Receiver',
  noMatches: 'No matches',
  noWallets: 'No wallets yet',
  // Takes the coin's full name, not its ticker, so that it reads as in "No Bitcoin wallets yet".
  noWalletsForCoin: (name: string) => `No ${name} wallets yet`,
  aliasUnresolved: "Couldn't resolve that alias. Check the name, or use the address.",
  switchWallet: 'Switch wallet?',
  switchResetsSwap: 'Switching wallets will reset this swap.',
  cancel: 'Cancel',
  switch: 'Switch',
  switching: 'Switching wallet…',
  switchFailed: 'Could not switch wallet.',
} as const;
