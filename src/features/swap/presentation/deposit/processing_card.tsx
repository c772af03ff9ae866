/*
 * Shows a deposit from outside on its way through the provider: a ring with the stage, the status
 * as title, a sentence about it, and the address and memo behind a toggle. It keeps no state but
 * that toggle; a new status arrives through the order and changes ring, title and text together.
 */
import { useState } from 'react';
import { AccentSurface } from '#/design_system/surfaces/accent_surface';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { SwapOrderMessages } from '#/l10n/swap_order_messages';
import type { ProviderOrder } from '../../domain/orders/provider_order';
import { swapStatusLabel } from '../history/swap_status_label';
import { SwapCopyableValue } from '../parts/swap_copyable_value';
import type { UnifiedSwapState } from '../unified_swap_state';
import styles from './order_lines.module.css';
import ring from './processing_card.module.css';
import { SwapOrderStepper } from './swap_order_stepper';

interface ProcessingCardProps {
  readonly state: UnifiedSwapState;
  readonly order: ProviderOrder;
}

/** What happens with a deposit that came from outside. */
export function ProcessingCard({ state, order }: ProcessingCardProps) {
  // Closed at first, because the deposit has been seen by now and its address is no longer
  // something to pay to.
  const [isOpen, setIsOpen] = useState(false);
  const { depositAddress, depositExtraId: memo, status } = order;
  // stageOf counts from zero and people from one: index 1 of four stages reads "2/4".
  const stage = SwapOrderStepper.stageOf(status) + 1;
  // Taken from the list of stage names, so the total follows when a stage is added there.
  const stages = SwapOrderMessages.stages.length;
  return (
    <AccentSurface variant="card" padding="20px 18px 8px">
      <div className={ring.ring} data-key="swap_deposit_processing">
        <ProgressCircle size={108} thickness={4} />
        <span className={ring.stage} role="img" aria-label={SwapOrderMessages.stageOf(stage, stages)}>
          {stage}/{stages}
        </span>
      </div>
      <h2 className={styles.title}>{swapStatusLabel(status)}</h2>
      <p className={ring.body}>{bodyOf(order, state)}</p>
      <button
        type="button"
        className={styles.toggle}
        aria-expanded={isOpen}
        data-key="swap_deposit_details_toggle"
        data-ripple
        onClick={() => setIsOpen(!isOpen)}
      >
        {isOpen ? SwapOrderMessages.hideDetails : SwapOrderMessages.showDetails}
      </button>
      {isOpen && depositAddress !== '' && (
        <SwapCopyableValue label={SwapOrderMessages.depositAddress} value={depositAddress} />
      )}
      {isOpen && memo !== '' && (
        <div className={styles.copied}>
          <SwapCopyableValue label={SwapOrderMessages.memo} value={memo} />
        </div>
      )}
    </AccentSurface>
  );
}

/**
 * Each sentence names the side that matters at that stage: the network paid on while confirming,
 * both tickers while exchanging, the target and its network while sending. Other statuses get the
 * general text about watching.
 */
function bodyOf({ status }: ProviderOrder, { from, to }: UnifiedSwapState): string {
  switch (status) {
    case 'confirming':
      return SwapOrderMessages.xSwapStageConfirmingBody(from.networkLabel);
    case 'exchanging':
      return SwapOrderMessages.xSwapStageExchangingBody(from.displayTicker, to.displayTicker);
    case 'sending':
      return SwapOrderMessages.xSwapStageSendingBody(to.displayTicker, to.networkLabel);
    default:
      return SwapOrderMessages.watching;
  }
}
