import { zanoAddressPattern } from '#/core/coins/zano_address';
import { type Failure, WordedFailure } from '#/core/error/failures';
import type { ProviderOrder } from '#/features/swap/domain/orders/provider_order';
import { PrivatePayScreenMessages } from '#/l10n/private_pay_screen_messages';

/** Why a new order must not be paid: it comes from strangers. */
export function orderProblem(
  { amountTo, depositAddress, depositExtraId, status }: ProviderOrder,
  asked: bigint,
): Failure | null {
  if (depositExtraId.trim() !== '') {
    return new WordedFailure(PrivatePayScreenMessages.needsMemo);
  }
  if (!zanoAddressPattern.test(depositAddress.trim())) {
    return new WordedFailure(PrivatePayScreenMessages.noZanoAddress);
  }
  if (status !== 'waiting') {
    return new WordedFailure(PrivatePayScreenMessages.closed);
  }
  return amountTo === asked ? null : new WordedFailure(PrivatePayScreenMessages.otherAmount);
}
