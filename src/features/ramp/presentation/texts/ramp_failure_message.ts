import { nativeAsset } from '#/core/assets/native_asset';
import type { CoinType } from '#/core/coins/coin_type';
import { type Failure, ServerFailure } from '#/core/error/failures';
import { NativeFeeShortfallFailure } from '#/core/error/native_fee_shortfall';
import { RampMessages } from '#/l10n/ramp_messages';
import { RampScreenMessages } from '#/l10n/ramp_screen_messages';
import {
  RampDepositMismatchFailure,
  RampDepositTimeoutFailure,
  RampOrderClosedFailure,
  RampRequestFailure,
  RampUnavailableFailure,
} from '../../domain/ramp_failures';

const refusals = new Map([
  ['unsupported_asset', RampScreenMessages.assetNotOffered],
  ['invalid_address', RampScreenMessages.addressRefused],
  ['invalid_amount', RampScreenMessages.amountRefused],
]);

const troubles = new Map<number | null, string>([
  [429, RampScreenMessages.tooManyAttempts],
  [502, RampScreenMessages.notResponding],
]);

/** What people read when buying with or selling from a wallet of this coin goes wrong. */
export function rampFailureMessage(failure: Failure, coin: CoinType): string {
  if (failure instanceof RampRequestFailure) {
    return refusals.get(failure.code) ?? RampScreenMessages.orderNotStarted;
  }
  if (failure instanceof NativeFeeShortfallFailure) {
    return RampMessages.xRampFeeShortfall(nativeAsset(coin).ticker);
  }
  if (failure instanceof ServerFailure) {
    return troubles.get(failure.statusCode) ?? failure.words;
  }
  return sentences.find(([kind]) => failure instanceof kind)?.[1] ?? failure.words;
}

const sentences = [
  [RampUnavailableFailure, RampScreenMessages.notAvailableYet],
  [RampOrderClosedFailure, RampScreenMessages.saleNotWaiting],
  [RampDepositTimeoutFailure, RampScreenMessages.depositUnconfirmedYet],
  [RampDepositMismatchFailure, RampScreenMessages.depositMismatch],
] as const;
