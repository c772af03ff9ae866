/*
 * Turns a failure into the sentence shown to the user. `localizedMessage` first handles the kinds
 * whose sentence depends on their fields, then searches a table by class, and ends at a default
 * sentence. Sentences with an amount come from the `FailureMessages` that the caller passes in;
 * the others are fixed texts here. Amounts are formatted before they reach the catalogue, with the
 * ticker attached.
 */
import type { Asset } from '../assets/asset';
import { AmountFormatter } from '../money/amount_formatter';
import { atomicToDecimal } from '../money/atomic_to_decimal';
import { FiatFormatter } from '../money/fiat_formatter';
import {
  AmountBelowDustFailure,
  AuthFailure,
  BroadcastUncertainFailure,
  CacheFailure,
  type Failure,
  InsufficientFundsFailure,
  NativeFeeShortfallFailure,
  NetworkFailure,
  PendingTransactionFailure,
  PreHf4OutputsFailure,
  PrerequisiteFailure,
  RentMinimumFailure,
  RestoreDiscoveryFailure,
  SendBlockedFailure,
  type SendBlockReason,
  ServerFailure,
  type StakeRefusal,
  StakeRefusedFailure,
  TransactionFailure,
  TransferRejectedFailure,
  ValidationFailure,
  WalletFailure,
} from './failures';

/** What the message catalogue has for failures that carry an amount. Amounts and tickers come as text. */
export interface FailureMessages {
  /**
   * `amount` already ends in its ticker, such as "0.00000546 BTC", so a translation must not add
   * it again. The same holds for the amounts of the methods below.
   */
  failureBelowDust(amount: string): string;
  failureBelowDustFiat(amount: string, fiat: string): string;
  failureNativeFeeShortfall(ticker: string): string;
  /**
   * The ticker comes a second time on its own, for the part of the sentence that names the coin
   * without an amount.
   */
  failureNativeFeeShortfallAmount(amount: string, ticker: string): string;
  failureRentFirstPayment(amount: string): string;
  failureRentLeavesTooLittle(amount: string): string;
  failureStakeBelowMinimum(amount: string): string;
  failureStakeKeepForFees(amount: string): string;
}

interface FailureMessageOptions {
  /** Dollars for one whole unit of the failure's asset. */
  readonly usdPrice?: number | null;
}

/**
 * `never[]` lets classes with any constructor parameters into the table, and `abstract` admits
 * abstract ones. The table uses them for `instanceof` alone and creates nothing.
 */
type FailureClass = abstract new (...values: never[]) => Failure;

const defaultSentence = 'Something went wrong. Please try again.';

/**
 * The search takes the first entry that matches, so order matters: an entry hides any subclass of
 * its kind that stands further down. A kind that is not listed gets the sentence of a listed
 * parent, as `PinRetryLaterFailure` does from `AuthFailure`.
 */
const sentences: readonly (readonly [FailureClass, string])[] = [
  [ServerFailure, 'The server returned an error. Please try again in a moment.'],
  [NetworkFailure, 'No connection. Check your internet and try again.'],
  [CacheFailure, "Couldn't read locally saved data. Please try again."],
  [AuthFailure, 'Authentication failed. Please try again.'],
  [ValidationFailure, "Some details aren't valid. Please review and try again."],
  [WalletFailure, 'Something went wrong with your wallet. Please try again.'],
  [TransactionFailure, "The transaction couldn't be completed. Please try again."],
  [
    BroadcastUncertainFailure,
    "The network took too long to respond, so it's unclear whether this transfer went through. Check your activity before sending again.",
  ],
  [
    InsufficientFundsFailure,
    'Not enough funds to cover this amount plus the network fee. Try a smaller amount or a slower fee.',
  ],
  [
    PendingTransactionFailure,
    'Your previous transaction is still confirming. Sends confirm in order on this network, so please wait for it to finish and try again.',
  ],
  [
    TransferRejectedFailure,
    'The network refused this transfer. The destination may be a contract that rejects it, or the token may restrict this address — double-check the address with the recipient.',
  ],
  [
    PreHf4OutputsFailure,
    "Some of your ZANO is from before March 2024. Sending it needs a network update that's rolling out soon. Please try again later.",
  ],
  [
    PrerequisiteFailure,
    "The Sapling parameters couldn't be downloaded. Tap Confirm to try again — if it keeps failing, try another network, such as mobile data.",
  ],
  [
    RestoreDiscoveryFailure,
    "The Bitcoin server didn't answer in time, so the wallet wasn't restored. Check your connection and try again.",
  ],
];

/**
 * The `Record` type makes the compiler ask for a sentence as soon as a new reason joins
 * `SendBlockReason`.
 */
const blockedSends: Record<SendBlockReason, string> = {
  tokenAccount: 'That address is a token account, not a wallet. Ask the recipient for their wallet address.',
  otherTokenAccount:
    'That address is an account for a different token. Ask the recipient for their wallet address.',
  mintAddress: 'That address is a token, not a wallet. Ask the recipient for their wallet address.',
  nonTransferable: "This token can't be sent. Its issuer made it non-transferable.",
  transferHook: "Rivevir Ovuvor can't send this token yet. Its issuer runs extra checks on every transfer.",
  confidentialOnly:
    "Rivevir Ovuvor can't send this token to that account yet. It only accepts private transfers.",
  accountOwnerChanged:
    "That wallet's account for this token now belongs to a different wallet, so the tokens wouldn't reach them. Check the address with the recipient.",
  frozen: "This token is frozen in your wallet by its issuer, so it can't be sent.",
};

/**
 * The first two sentences serve when the failure lacks its asset or amount; otherwise
 * `stakeRefused` takes the catalogue's version with the number.
 */
const refusedStakes: Record<StakeRefusal, string> = {
  belowMinimum: 'This is below the minimum stake.',
  keepForFees: 'Leave a little unstaked to pay network fees later. Max stakes the most you can.',
  validatorNotVoting: 'This validator has stopped voting. Choose another one.',
  rewardsPaying: 'The network is paying out rewards. Try again in a few minutes.',
  locked: 'This stake is locked until a later date.',
  notNow: "This stake can't do that right now. Pull down to refresh.",
};

/** The sentence that the user reads. It follows from the kind of failure; the failure's own message is no part of it. */
export function localizedMessage(
  failure: Failure,
  messages: FailureMessages,
  { usdPrice = null }: FailureMessageOptions = {},
): string {
  // The kinds checked from here on need their fields to choose or fill a sentence, which the table
  // below can't do. They have to return before the search, or they would end at a general
  // sentence.
  if (failure instanceof SendBlockedFailure) {
    return blockedSends[failure.reason];
  }
  if (failure instanceof NativeFeeShortfallFailure) {
    return nativeFeeShortfall(failure, messages);
  }
  if (failure instanceof AmountBelowDustFailure) {
    return amountBelowDust(failure, messages, usdPrice);
  }
  if (failure instanceof RentMinimumFailure) {
    const amount = amountText(failure.amount, failure.asset);
    // The sides call for opposite advice: a recipient needs a larger first payment, while a sender
    // has to keep that amount back.
    return failure.side === 'recipient'
      ? messages.failureRentFirstPayment(amount)
      : messages.failureRentLeavesTooLittle(amount);
  }
  if (failure instanceof StakeRefusedFailure) {
    return stakeRefused(failure, messages);
  }
  // `find` gives undefined when no class matches, and `defaultSentence` steps in.
  return sentences.find(([kind]) => failure instanceof kind)?.[1] ?? defaultSentence;
}

function nativeFeeShortfall(
  { asset, missing }: NativeFeeShortfallFailure,
  messages: FailureMessages,
): string {
  // The comparison is with null, so an amount of 0n would still be named. For ether,
  // 21_000_000_000_001n reads "0.000021000000000001 ETH".
  return missing === null
    ? messages.failureNativeFeeShortfall(asset.ticker)
    : messages.failureNativeFeeShortfallAmount(amountText(missing, asset), asset.ticker);
}

function amountBelowDust(
  { asset, minimum }: AmountBelowDustFailure,
  messages: FailureMessages,
  usdPrice: number | null,
): string {
  // The limit is not known here, so the sentence can't name one and the price has no use.
  if (minimum === null) {
    return 'This amount is too small to send to this address. Try a larger amount.';
  }
  const amount = amountText(minimum, asset);
  // With no usable price the coin amount stands alone, rather than beside a value of $0.00.
  if (usdPrice === null || usdPrice <= 0) {
    return messages.failureBelowDust(amount);
  }
  // The double serves the dollar estimate only; the coin amount above is made from the bigint and
  // stays exact. Rounding goes up so that the dollars shown are not below the limit: 0.00000546
  // BTC at 55,000 dollars is 0.3003, shown as $0.31.
  const dollars = wholeCentsAbove(AmountFormatter.toDouble(minimum, asset) * usdPrice);
  return messages.failureBelowDustFiat(amount, FiatFormatter.usd(dollars));
}

/** Floating point puts 0.07 dollars a hair above 7 cents; that must not become 8. */
function wholeCentsAbove(dollars: number): number {
  // 0.07 * 100 gives 7.000000000000001, which `Math.ceil` alone would lift to 8. Twelve
  // significant digits cut that tail off and leave 7, so the result is 0.07. A real fraction
  // survives: 30.01 cents still become 31.
  return Math.ceil(Number((dollars * 100).toPrecision(12))) / 100;
}

function stakeRefused({ refusal, asset, amount }: StakeRefusedFailure, messages: FailureMessages): string {
  // An amount can't be written without its asset, which supplies decimals and ticker, so both must
  // be there. Other refusals pass through to the fixed sentence even when they carry an amount.
  if (asset !== null && amount !== null) {
    if (refusal === 'belowMinimum') {
      return messages.failureStakeBelowMinimum(amountText(amount, asset));
    }
    if (refusal === 'keepForFees') {
      return messages.failureStakeKeepForFees(amountText(amount, asset));
    }
  }
  return refusedStakes[refusal];
}

/**
 * The decimals come from the asset: 546n with the 8 of bitcoin becomes "0.00000546 BTC".
 */
function amountText(amount: bigint, asset: Asset): string {
  return `${atomicToDecimal(amount, asset.decimals)} ${asset.ticker}`;
}
