/*
 * Checks the sentences that failures bring along themselves through `localizedMessage`. The first
 * table runs from kinds with one fixed sentence to kinds that build theirs from an asset, an
 * amount or a side. The second passes a dollar price to the dust failure and looks at the end of
 * its sentence.
 */
import { expect, test } from 'vitest';
import { nativeAsset } from '../assets/native_asset';
import { CoinType } from '../coins/coin_type';
import { AmountBelowDustFailure } from './amount_below_dust';
import { Failure, ServerFailure } from './failures';
import { NativeFeeShortfallFailure } from './native_fee_shortfall';
import { RentMinimumFailure } from './rent_minimum';
import { ScatteredTokensFailure } from './scattered_tokens';
import { SendBlockedFailure } from './send_blocked';
import { StakeRefusedFailure } from './stake_refused';
import { BroadcastUncertainFailure } from './transaction_errors';

const bitcoin = nativeAsset(CoinType.bitcoin);
const ether = nativeAsset(CoinType.ethereum);
const sol = nativeAsset(CoinType.solana);

/**
 * Overrides nothing, so it must fall back to the general sentence of `Failure`.
 */
class QuoteExpiredFailure extends Failure {}
/**
 * Stands for a feature's own kind that relies on its parent: the warning to check the activity
 * first has to be inherited, as the general sentence would invite a second payment.
 */
class DepositUncertainFailure extends BroadcastUncertainFailure {}

// Most messages are empty or plainly technical, such as '<html>', and none may show up in a
// sentence. Amounts keep every digit but no trailing zeros: 1_500_000_000n lamports read "1.5 SOL"
// and 1_000_000_000n read "1 SOL".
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
  [new NativeFeeShortfallFailure('', ether), 'Not enough ETH to cover the network fee.'],
  [
    new NativeFeeShortfallFailure('', ether, 21_000_000_000_001n),
    'Not enough ETH to cover the network fee. You need 0.000021000000000001 ETH.',
  ],
  [
    new RentMinimumFailure('', 'recipient', 890_880n),
    'This address holds no SOL yet, so the first payment to it must be at least 0.00089088 SOL.',
  ],
  [
    new RentMinimumFailure('', 'sender', 890_880n),
    'Solana wallets must keep at least 0.00089088 SOL, or nothing at all. Send a little less, or tap Max to send everything.',
  ],
  [
    new ScatteredTokensFailure('', sol, 1_500_000_000n),
    'Your SOL is spread over many small accounts, so one payment can hold at most 1.5 SOL. Send that first, then the rest.',
  ],
  [new StakeRefusedFailure('', 'belowMinimum', sol, 1_000_000_000n), 'The minimum stake is 1 SOL.'],
  [
    new StakeRefusedFailure('', 'keepForFees', sol),
    'Leave a little unstaked to pay network fees later. Max stakes the most you can.',
  ],
  [new StakeRefusedFailure('', 'locked', sol, 5n), 'This stake is locked until a later date.'],
])('the sentence for %o', (failure, sentence) => {
  expect(failure.localizedMessage()).toBe(sentence);
});

// Only a price above 0 adds the part in brackets. The divisions pick prices at which the limit is
// worth 0.3001 and 0.07 dollars; the first must round up to $0.31, while the second must not slip
// to $0.08 through floating point.
test.each([
  [null, '0.00000546 BTC.'],
  [0, '0.00000546 BTC.'],
  [0.3001 / 0.00000546, '0.00000546 BTC (about $0.31).'],
  [0.07 / 0.00000546, '0.00000546 BTC (about $0.07).'],
])('a dust limit at %d dollars a coin', (usdPrice, end) => {
  // 546n units at 8 decimals are the 0.00000546 BTC that each row expects.
  const failure = new AmountBelowDustFailure('', bitcoin, 546n);
  expect(failure.localizedMessage({ usdPrice })).toBe(
    `The smallest amount you can send to this address is ${end}`,
  );
});
