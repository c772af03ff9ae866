/*
 * Puts together the page of an open order: the stepper, a warning if the deposit is in doubt, one
 * card about the payment, the order's details and a last line on whether it is still being
 * watched. Who pays decides on the card: OffboardCard for the wallet, otherwise Deposit while the
 * order waits and ProcessingCard afterwards. A failure replaces the watching line, and also takes
 * away the instructions for paying.
 */
import { HelpIcon } from '#/design_system/icons/icons';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { SwapOrderMessages } from '#/l10n/swap_order_messages';
import type { ProviderOrder } from '../../domain/orders/provider_order';
import { swapFailureMessage } from '../failures/swap_failure_message';
import { SwapFailureNote } from '../failures/swap_failure_note';
import type { UnifiedSwapState } from '../unified_swap_state';
import { AmberNote } from './amber_note';
import { DepositCard } from './deposit_card';
import { OffboardCard } from './offboard_card';
import { OrderDetailsCard } from './order_details_card';
import styles from './order_lines.module.css';
import { ProcessingCard } from './processing_card';
import { SwapOrderStepper } from './swap_order_stepper';

interface OrderProgressProps {
  readonly state: UnifiedSwapState;
  readonly order: ProviderOrder;
}

/** An order that is still open: how far it is, and what has to be paid or was. */
export function OrderProgress({ state, order }: OrderProgressProps) {
  const { coin, direction, failure, isDepositInDoubt, isOrderStale, isUnderWay, to } = state;
  const isPaidHere = direction === 'offboard';
  // Waiting alone does not bring up the address. With a failure or a stale order the place stays
  // empty, because the order may have moved on since it was last seen and a payment could come too
  // late.
  const isWaiting = order.status === 'waiting';
  const shown = { state, order };
  return (
    <>
      <SwapOrderStepper status={order.status} />
      {isDepositInDoubt && (
        <AmberNote icon={HelpIcon} viewKey="swap_deposit_outcome_unknown">
          {SwapOrderMessages.outcomeUnknown}
        </AmberNote>
      )}
      {isPaidHere ? (
        <OffboardCard state={state} />
      ) : isWaiting ? (
        !failure && !isOrderStale && <Deposit {...shown} />
      ) : (
        <ProcessingCard {...shown} />
      )}
      <OrderDetailsCard order={order} to={to} hasStatus={isPaidHere || isWaiting} />
      {failure ? (
        // Nobody looks any more until the user asks for it.
        <SwapFailureNote text={swapFailureMessage(failure, coin)} viewKey="swap_watch_ended" />
      ) : (
        <p className={styles.watching}>
          <ProgressCircle size={16} thickness={2} />
          <span>{SwapOrderMessages.watching}</span>
        </p>
      )}
      {isPaidHere && !isDepositInDoubt && !isUnderWay && (
        <p className={styles.small}>{SwapOrderMessages.mayLeave}</p>
      )}
    </>
  );
}

/** What is to be paid from outside. */
function Deposit({ state, order }: OrderProgressProps) {
  // If the order can't be paid from here, a note takes the place of address, amount and memo, so
  // that there is nothing to pay to by mistake.
  return state.canBePaidFromOutside ? (
    <DepositCard state={state} order={order} />
  ) : (
    <AmberNote icon={HelpIcon} viewKey="swap_deposit_elsewhere">
      {SwapOrderMessages.begunElsewhere}
    </AmberNote>
  );
}
