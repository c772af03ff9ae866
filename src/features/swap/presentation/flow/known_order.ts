import { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import type { ProviderOrder } from '../../domain/orders/provider_order';

/** What a service leaves out of a later answer stays known: coins that are sent without their memo are lost. */
export function withKnown(answer: ProviderOrder, known: ProviderOrder | null): ProviderOrder {
  return known?.id === answer.id
    ? answer.copyWith({
        provider: answer.provider || known.provider,
        status: SwapOrderStatus.after(known.status, answer.status),
        depositAddress: answer.depositAddress || known.depositAddress,
        depositExtraId: answer.depositExtraId || known.depositExtraId,
        payoutAddress: answer.payoutAddress || known.payoutAddress,
        amount: answer.amount ?? known.amount,
        amountTo: answer.amountTo ?? known.amountTo,
        settledAssetKey: answer.settledAssetKey ?? known.settledAssetKey,
        expiresAt: answer.expiresAt ?? known.expiresAt,
      })
    : answer;
}
