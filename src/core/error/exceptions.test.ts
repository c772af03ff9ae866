import { expect, test } from 'vitest';
import { errorClasses } from '#/platform/wire/error_classes';
import { WireCodec } from '#/platform/wire/wire_codec';
import { equals } from '#/toolkit/equality';
import { nativeAsset } from '../assets/native_asset';
import { CoinType } from '../coins/coin_type';
import * as exceptions from './exceptions';
import * as failures from './failures';

const bitcoin = nativeAsset(CoinType.bitcoin);
const solana = nativeAsset(CoinType.solana);

test.each([
  [new exceptions.InsufficientFundsException('m'), new failures.InsufficientFundsFailure('m')],
  [new exceptions.PendingTransactionException('m'), new failures.PendingTransactionFailure('m')],
  [new exceptions.TransferRejectedException('m'), new failures.TransferRejectedFailure('m')],
  [new exceptions.SendBlockedException('m', 'frozen'), new failures.SendBlockedFailure('m', 'frozen')],
  [new exceptions.BroadcastUncertainException('m'), new failures.BroadcastUncertainFailure('m')],
  [
    new exceptions.NativeFeeShortfallException('m', bitcoin, 7n),
    new failures.NativeFeeShortfallFailure('m', bitcoin, 7n),
  ],
  [
    new exceptions.AmountBelowDustException('m', bitcoin, 546n),
    new failures.AmountBelowDustFailure('m', bitcoin, 546n),
  ],
  [
    new exceptions.RentMinimumException('m', 'recipient', 890_880n),
    new failures.RentMinimumFailure('m', 'recipient', 890_880n),
  ],
  [
    new exceptions.StakeRefusedException('m', 'locked', 5n),
    new failures.StakeRefusedFailure('m', 'locked', null, 5n),
  ],
  [new exceptions.PreHf4OutputsException('m'), new failures.PreHf4OutputsFailure('m')],
  [new exceptions.RestoreDiscoveryException('m'), new failures.RestoreDiscoveryFailure('m')],
  [new exceptions.NetworkException('m'), new failures.NetworkFailure('m')],
  [new exceptions.ServerException('m', 503), new failures.ServerFailure('m', 503)],
  [new exceptions.ValidationException('m', 'alias'), new failures.ValidationFailure('m', 'alias')],
  [
    new exceptions.PinRetryLaterException(4000),
    new failures.AuthFailure('PIN checks are paused for 4000 ms.', 4000),
  ],
  [new exceptions.ContractRevertException('m', '0x08'), null],
  [new exceptions.EngineBusyException('m'), null],
])('%s has its twin', (exception, twin) => {
  expect(equals(exception.toFailure(), twin)).toBe(true);
});

test('a refused stake takes the asset from its caller', () => {
  const refused = new exceptions.StakeRefusedException('m', 'belowMinimum', 5n);
  expect(refused.toFailure(solana)).toMatchObject({ asset: solana, amount: 5n });
});

test('every exception keeps its class between processes', () => {
  const { AppException, ...family } = exceptions;
  for (const [name, exception] of Object.entries(family)) {
    expect(errorClasses[name]).toBe(exception);
  }
  const codec = new WireCodec();
  const arrived = codec.decode(codec.encode(new exceptions.SendBlockedException('refused', 'frozen')));
  expect(arrived).toBeInstanceOf(exceptions.SendBlockedException);
  expect(String(arrived)).toBe('SendBlockedException: refused');
  expect((arrived as exceptions.SendBlockedException).toFailure()).toMatchObject({ reason: 'frozen' });
});

test.each([
  ['Deadline exceeded', true],
  ['request timed out', true],
  ['Connect Timeout', true],
  ['insufficient fee', false],
])('"%s" tells of a time-out: %s', (text, isTimeout) => {
  expect(exceptions.BroadcastUncertainException.looksLikeTimeout(text)).toBe(isTimeout);
});
