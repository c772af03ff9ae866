/*
 * Maps the final status of an order to advice for the user, which CompletionCard puts at its top.
 */
import { SwapOrderMessages } from '#/l10n/swap_order_messages';
import type { ProviderOrder } from '../../domain/orders/provider_order';
import { bridgeProviderId, dollarServiceName } from '../../domain/swap_provider';
import type { UnifiedSwapState } from '../unified_swap_state';

interface OutcomeNote {
  readonly text: string;
  readonly viewKey: string;
}

/** What the user can do about a swap that went wrong. Null: nothing has to be done. */
export function outcomeNote(
  { isPaidFromOutside, refundAddress }: UnifiedSwapState,
  { hasFailedOnChain, provider, status }: ProviderOrder,
): OutcomeNote | null {
  const note = (text: string) => ({ text, viewKey: 'swap_outcome_note' });
  switch (status) {
    case 'failed':
      // Asked before the provider, so that a bridge order that failed on its chain gets this text
      // and not the one about support.
      if (hasFailedOnChain) {
        return note(SwapOrderMessages.failedOnChain);
      }
      return provider === bridgeProviderId
        ? {
            text: SwapOrderMessages.payoutFailed(dollarServiceName),
            viewKey: 'swap_deposit_bridge_support',
          }
        : note(SwapOrderMessages.providerFailed);
    case 'refunded':
      // refundedTo points to an address, so it needs one that CompletionCard shows below: paid
      // from outside and not blank.
      return note(
        isPaidFromOutside && refundAddress.trim() !== ''
          ? SwapOrderMessages.refundedTo
          : SwapOrderMessages.refunded,
      );
    case 'expired':
      return note(SwapOrderMessages.expired);
    default:
      return null;
  }
}
