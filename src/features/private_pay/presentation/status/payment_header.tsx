/*
 * Puts the state of a payment into a badge, a title and sometimes a body. One function picks these
 * three together from the state, so they can't contradict each other. Problems with reaching the
 * bridge are told apart from the payment's own standing, in a line below it.
 */
import type { ReactNode } from 'react';
import { CheckIcon, ClockIcon, CloseIcon } from '#/design_system/icons/icons';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { PrivatePayMessages } from '#/l10n/private_pay_messages';
import { useStepFocus } from '#/toolkit/navigation/use_step_focus';
import { PrivatePayFlowBadge } from '../parts/private_pay_flow_badge';
import type { PrivatePayState } from '../private_pay_state';
import styles from './payment_header.module.css';

interface HeaderContent {
  readonly badge: ReactNode;
  readonly title: string;
  readonly body?: string;
}

/** How the payment stands, in a word. */
export function PaymentHeader({ state }: { state: PrivatePayState }) {
  const { hasFailed, isPaid, statusFailure } = state;
  const { badge, body, title } = contentOf(state);
  // The negative tabIndex lets code focus the heading without making it a stop for the Tab key.
  const heading = useStepFocus();
  // The note that the status can't be checked is dropped once the payment has ended, as no later
  // answer is awaited then. It stands outside the live region, which holds just the title and
  // body.
  return (
    <header className={styles.header}>
      {badge}
      <div role="status">
        <h1 ref={heading} className={styles.title} tabIndex={-1} data-key="private_pay_status_title">
          {title}
        </h1>
        {body && (
          <p className={styles.body} data-key="private_pay_status_body">
            {body}
          </p>
        )}
      </div>
      {statusFailure && !isPaid && !hasFailed && (
        <p className={styles.offline} data-key="private_pay_status_offline">
          {PrivatePayMessages.cannotCheck}
        </p>
      )}
    </header>
  );
}

/**
 * The first match wins. Whatever has neither ended nor is in doubt counts as on its way, including
 * a waiting order whose deposit isn't 'leaving'.
 */
function contentOf(state: PrivatePayState): HeaderContent {
  const { hasFailed, isDepositInDoubt, isPaid, payout } = state;
  if (isPaid) {
    return {
      badge: (
        <Badge kind="paid">
          <CheckIcon size={28} strokeWidth={2.5} />
        </Badge>
      ),
      title: PrivatePayMessages.paid,
    };
  }
  if (hasFailed) {
    return {
      badge: (
        <Badge kind="failed">
          <CloseIcon size={28} />
        </Badge>
      ),
      title: PrivatePayMessages.notPaid,
      body: failureOf(state),
    };
  }
  if (isDepositInDoubt) {
    return {
      badge: (
        <Badge kind="checking">
          <ClockIcon size={28} />
        </Badge>
      ),
      title: PrivatePayMessages.checking,
      body: PrivatePayMessages.checkingBody,
    };
  }
  // Without a payout there is no asset to draw, so a plain spinner takes the place of the flow
  // badge.
  return {
    badge: payout ? (
      <PrivatePayFlowBadge asset={payout.asset} />
    ) : (
      <Badge kind="paying">
        <ProgressCircle size={26} thickness={3} />
      </Badge>
    ),
    title: PrivatePayMessages.onItsWay,
  };
}

function failureOf({ deposit, status }: PrivatePayState): string {
  // Asked before the order's status: if the wallet sent nothing, there is nothing to refund or
  // lose, however the order ended.
  if (deposit.kind === 'unsent') {
    return PrivatePayMessages.neverLeft;
  }
  return status === 'refunded' ? PrivatePayMessages.refunded : PrivatePayMessages.failed;
}

interface BadgeProps {
  readonly kind: 'paid' | 'failed' | 'checking' | 'paying';
  readonly children: ReactNode;
}

/**
 * The kind goes to the stylesheet as data-kind and also makes the key, so 'paid' gives
 * private_pay_paid_badge.
 */
function Badge({ kind, children }: BadgeProps) {
  return (
    <div className={styles.badge} data-kind={kind} data-key={`private_pay_${kind}_badge`}>
      {children}
    </div>
  );
}
