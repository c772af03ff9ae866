import { expect, test } from 'vitest';
import { nativeAsset } from '../assets/native_asset';
import { CoinType } from '../coins/coin_type';
import { type FailureMessages, localizedMessage } from './failure_messages';
import {
  AmountBelowDustFailure,
  BroadcastUncertainFailure,
  Failure,
  NativeFeeShortfallFailure,
  RentMinimumFailure,
  SendBlockedFailure,
  ServerFailure,
  StakeRefusedFailure,
} from './failures';

const messages: FailureMessages = {
  failureBelowDust: (amount) => `at least ${amount}`,
  failureBelowDustFiat: (amount, fiat) => `at least ${amount} (${fiat})`,
  failureNativeFeeShortfall: (ticker) => `no ${ticker}`,
  failureNativeFeeShortfallAmount: (amount, ticker) => `no ${ticker}, need ${amount}`,
  failureRentFirstPayment: (amount) => `first ${amount}`,
  failureRentLeavesTooLittle: (amount) => `keep ${amount}`,
  failureStakeBelowMinimum: (amount) => `minimum ${amount}`,
  failureStakeKeepForFees: (amount) => `leave ${amount}`,
};

const bitcoin = nativeAsset(CoinType.bitcoin);
const ether = nativeAsset(CoinType.ethereum);
const sol = nativeAsset(CoinType.solana);

/**
 * One kind has no sentence of its own and must get the default; the other must inherit the
 * sentence of its parent class.
 */
class QuoteExpiredFailure extends Failure {}
class DepositUncertainFailure extends BroadcastUncertainFailure {}

// Amounts go in as the smallest units: 890_880n lamports become 0.00089088 SOL. The `locked` row
// carries an amount as well, yet expects the fixed sentence, because only two of the refusals name
// an amount.
test.each([
  [new ServerFailure('<html>', 503), 'The server returned an error. Please try again in a moment.'],
  [new QuoteExpiredFailure('expired'), 'Something went wrong. Please try again.'],
  [
    new DepositUncertainFailure('?'),
    "The network took too long to respond, so it's unclear whether this transfer went through. Check your activity before sending again.",
  ],
  [
    new SendBlockedFailure('', 'frozen'),
    "This token is frozen in your wallet by its issuer, so it can't be sent.",
  ],
  [new NativeFeeShortfallFailure('', ether), 'no ETH'],
  [new NativeFeeShortfallFailure('', ether, 21_000_000_000_001n), 'no ETH, need 0.000021000000000001 ETH'],
  [new RentMinimumFailure('', 'recipient', 890_880n), 'first 0.00089088 SOL'],
  [new RentMinimumFailure('', 'sender', 890_880n), 'keep 0.00089088 SOL'],
  [new StakeRefusedFailure('', 'belowMinimum', sol, 1_000_000_000n), 'minimum 1 SOL'],
  [
    new StakeRefusedFailure('', 'keepForFees', sol),
    'Leave a little unstaked to pay network fees later. Max stakes the most you can.',
  ],
  [new StakeRefusedFailure('', 'locked', sol, 5n), 'This stake is locked until a later date.'],
])('the sentence for %o', (failure, sentence) => {
  expect(localizedMessage(failure, messages)).toBe(sentence);
});

// Without a price, or with a price of 0, no dollars appear. The other prices are chosen so that
// 546 units are worth 0.3001 and 0.07 dollars: the first goes up to 31 cents, the second has to
// stay at 7.
test.each([
  [null, 'at least 0.00000546 BTC'],
  [0, 'at least 0.00000546 BTC'],
  [0.3001 / 0.00000546, 'at least 0.00000546 BTC ($0.31)'],
  [0.07 / 0.00000546, 'at least 0.00000546 BTC ($0.07)'],
])('a dust limit at %d dollars a coin', (usdPrice, sentence) => {
  const failure = new AmountBelowDustFailure('', bitcoin, 546n);
  expect(localizedMessage(failure, messages, { usdPrice })).toBe(sentence);
});
