import { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import type { ProviderOrder } from '../../domain/orders/provider_order';

/**
 * What a service leaves out of a later answer stays known: coins that are sent without their memo are lost. Where they go
 * was said at the beginning, and no later answer redirects them.
 */
export function withKnown(answer: ProviderOrder, known: ProviderOrder | null): ProviderOrder {
  return known?.id === answer.id
    ? answer.copyWith({
        provider: known.provider,
        status: SwapOrderStatus.after(known.status, answer.status),
        depositAddress: known.depositAddress || answer.depositAddress,
        depositExtraId: known.depositExtraId || answer.depositExtraId,
        payoutAddress: answer.payoutAddress || known.payoutAddress,
        amount: answer.amount ?? known.amount,
        amountTo: answer.amountTo ?? known.amountTo,
        settledAssetKey: answer.settledAssetKey ?? known.settledAssetKey,
        expiresAt: answer.expiresAt ?? known.expiresAt,
      })
    : answer;
}
