/*
 * Turns a failure into the sentence people read. Kinds with a table or a message of their own are
 * tried first, then the list of sentences, and what none of them knows keeps its own words.
 */
import { nativeAsset } from '#/core/assets/native_asset';
import type { CoinType } from '#/core/coins/coin_type';
import { type Failure, ServerFailure } from '#/core/error/failures';
import { NativeFeeShortfallFailure } from '#/core/error/native_fee_shortfall';
import { RampMessages } from '#/l10n/ramp_messages';
import {
  RampDepositMismatchFailure,
  RampDepositTimeoutFailure,
  RampOrderClosedFailure,
  RampRequestFailure,
  RampUnavailableFailure,
} from '../../domain/ramp_failures';

const refusals = new Map([
  ['unsupported_asset', RampMessages.assetNotOffered],
  ['invalid_address', RampMessages.addressRefused],
  ['invalid_amount', RampMessages.amountRefused],
]);

const troubles = new Map<number | null, string>([
  [429, RampMessages.tooManyAttempts],
  [502, RampMessages.notResponding],
]);

/** What people read when buying with or selling from a wallet of this coin goes wrong. */
export function rampFailureMessage(failure: Failure, coin: CoinType): string {
  // A code that isn't in the table gets the general message, not the failure's own words.
  if (failure instanceof RampRequestFailure) {
    return refusals.get(failure.code) ?? RampMessages.orderNotStarted;
  }
  if (failure instanceof NativeFeeShortfallFailure) {
    return RampMessages.xRampFeeShortfall(nativeAsset(coin).ticker);
  }
  if (failure instanceof ServerFailure) {
    // A status of 429 or 502 has its own text, while 500, say, falls back to the failure's words.
    return troubles.get(failure.statusCode) ?? failure.words;
  }
  return sentences.find(([kind]) => failure instanceof kind)?.[1] ?? failure.words;
}

/**
 * Stands below the function that reads it, which works because it is read only at a call. The
 * first matching class wins.
 */
const sentences = [
  [RampUnavailableFailure, RampMessages.notAvailableYet],
  [RampOrderClosedFailure, RampMessages.saleNotWaiting],
  [RampDepositTimeoutFailure, RampMessages.depositUnconfirmedYet],
  [RampDepositMismatchFailure, RampMessages.depositMismatch],
] as const;
