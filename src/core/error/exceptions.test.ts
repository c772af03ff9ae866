/*
 * Checks how exceptions turn into failures and how they survive the trip between processes. One
 * table pairs exceptions with the failure that `toFailure` must give, or with null where the
 * caller has to choose a general kind. Another test gathers the exception classes from the modules
 * of this folder and compares them with the registry that importing those modules fills. A round
 * trip through the codec then shows that class, message and fields come back. The last table
 * covers the text match that recognises a time-out.
 */
import { expect, test } from 'vitest';
import { errorClasses } from '#/platform/wire/error_classes';
import { WireCodec } from '#/platform/wire/wire_codec';
import { equals } from '#/toolkit/equality';
import { nativeAsset } from '../assets/native_asset';
import { CoinType } from '../coins/coin_type';
import { AmountBelowDustException, AmountBelowDustFailure } from './amount_below_dust';
import * as exceptions from './exceptions';
import * as failures from './failures';
import { NativeFeeShortfallException, NativeFeeShortfallFailure } from './native_fee_shortfall';
import { PreHf4OutputsException, PreHf4OutputsFailure } from './pre_hf4_outputs';
import { RentMinimumException, RentMinimumFailure } from './rent_minimum';
import { RestoreDiscoveryException, RestoreDiscoveryFailure } from './restore_discovery';
import { SendBlockedException, SendBlockedFailure } from './send_blocked';
import { StakeRefusedException, StakeRefusedFailure } from './stake_refused';
import { TooManyCoinsException, TooManyCoinsFailure } from './too_many_coins';
import * as transactions from './transaction_errors';

const bitcoin = nativeAsset(CoinType.bitcoin);
const solana = nativeAsset(CoinType.solana);

// Both sides of a row get the same values, so a field that `toFailure` drops or swaps makes the
// row fail. The PIN row differs: its exception gets only the wait of 4000 and builds the message
// itself. The stake row expects null as the asset, since the exception carries none.
test.each([
  [new transactions.InsufficientFundsException('m'), new transactions.InsufficientFundsFailure('m')],
  [new transactions.PendingTransactionException('m'), new transactions.PendingTransactionFailure('m')],
  [new transactions.RepeatedPaymentException('m'), new transactions.RepeatedPaymentFailure('m')],
  [new transactions.OutdatedTransactionException('m'), new transactions.OutdatedTransactionFailure('m')],
  [new transactions.TransferRejectedException('m'), new transactions.TransferRejectedFailure('m')],
  [new transactions.BroadcastUncertainException('m'), new transactions.BroadcastUncertainFailure('m')],
  [new SendBlockedException('m', 'frozen'), new SendBlockedFailure('m', 'frozen')],
  [new NativeFeeShortfallException('m', bitcoin, 7n), new NativeFeeShortfallFailure('m', bitcoin, 7n)],
  [new AmountBelowDustException('m', bitcoin, 546n), new AmountBelowDustFailure('m', bitcoin, 546n)],
  [new TooManyCoinsException('m', bitcoin, 9n), new TooManyCoinsFailure('m', bitcoin, 9n)],
  [new RentMinimumException('m', 'recipient', 890_880n), new RentMinimumFailure('m', 'recipient', 890_880n)],
  [new StakeRefusedException('m', 'locked', 5n), new StakeRefusedFailure('m', 'locked', null, 5n)],
  [new PreHf4OutputsException('m'), new PreHf4OutputsFailure('m')],
  [new RestoreDiscoveryException('m'), new RestoreDiscoveryFailure('m')],
  [new exceptions.NetworkException('m'), new failures.NetworkFailure('m')],
  [new exceptions.ServerException('m', 503), new failures.ServerFailure('m', 503)],
  [new exceptions.ValidationException('m', 'alias'), new failures.ValidationFailure('m', 'alias')],
  [
    new exceptions.PinRetryLaterException(4000),
    new failures.PinRetryLaterFailure('PIN checks are paused for 4000 ms.', 4000),
  ],
  [new transactions.ContractRevertException('m', '0x08'), null],
  [new exceptions.EngineBusyException('m'), null],
])('%s has its twin', (exception, twin) => {
  // The twins are separate objects, so they are compared by value; `toBe` on the two themselves
  // would fail. In the rows without a twin both sides are null.
  expect(equals(exception.toFailure(), twin)).toBe(true);
});

test('a refused stake takes the asset from its caller', () => {
  // The exception knows only reason and amount. The caller hands the asset to `toFailure`, and it
  // must arrive beside the amount.
  const refused = new StakeRefusedException('m', 'belowMinimum', 5n);
  expect(refused.toFailure(solana)).toMatchObject({ asset: solana, amount: 5n });
});

test('every exception keeps its class between processes', () => {
  // `eager` yields the loaded modules instead of functions that load them. Test files are left out
  // because importing them would register their tests here as well.
  const modules = import.meta.glob<object>(['./*.ts', '!./*.test.ts'], { eager: true });
  // Looking at the prototype keeps subclasses only: `AppException` itself drops out, and so do
  // failures and plain functions.
  const family = Object.values(modules)
    .flatMap((module) => Object.values(module))
    .filter((member) => member.prototype instanceof exceptions.AppException);
  // Without this check an empty list would pass, as the loop below would have nothing to compare.
  expect(family).toContain(SendBlockedException);
  for (const exception of family) {
    // The lookup goes by class name, so an unregistered class fails here, and so does one whose
    // name is taken by another.
    expect(errorClasses[exception.name]).toBe(exception);
  }
  const codec = new WireCodec();
  // `reason` has to make the trip too, since `toFailure` reads it on the decoded object.
  const arrived = codec.decode(codec.encode(new SendBlockedException('refused', 'frozen')));
  expect(arrived).toBeInstanceOf(SendBlockedException);
  expect(String(arrived)).toBe('SendBlockedException: refused');
  expect((arrived as SendBlockedException).toFailure()).toMatchObject({ reason: 'frozen' });
});

// The wordings differ in spelling and in upper and lower case. A refusal over the fee is a
// definite answer and must not count as a time-out.
test.each([
  ['Deadline exceeded', true],
  ['request timed out', true],
  ['Connect Timeout', true],
  ['insufficient fee', false],
])('"%s" tells of a time-out: %s', (text, isTimeout) => {
  expect(transactions.BroadcastUncertainException.looksLikeTimeout(text)).toBe(isTimeout);
});
