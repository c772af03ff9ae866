/*
 * Checks a new order before any money goes to it, and returns the first reason against it, or null
 * when it may be paid.
 */
import { zanoAddressPattern } from '#/core/coins/zano_address';
import { type Failure, WordedFailure } from '#/core/error/failures';
import type { ProviderOrder } from '#/features/swap/domain/orders/provider_order';
import { PrivatePayMessages } from '#/l10n/private_pay_messages';

/** Why a new order must not be paid: it comes from strangers. */
export function orderProblem(
  { amountTo, depositAddress, depositExtraId, status }: ProviderOrder,
  asked: bigint,
): Failure | null {
  // A transfer here carries no memo, so the bridge couldn't match the deposit.
  if (depositExtraId.trim() !== '') {
    return new WordedFailure(PrivatePayMessages.needsMemo);
  }
  if (!zanoAddressPattern.test(depositAddress.trim())) {
    return new WordedFailure(PrivatePayMessages.noZanoAddress);
  }
  if (status !== 'waiting') {
    return new WordedFailure(PrivatePayMessages.closed);
  }
  // Exact to the unit: for 100 asked, both 99 and 101 are refused.
  return amountTo === asked ? null : new WordedFailure(PrivatePayMessages.otherAmount);
}
