/*
 * Shows how far an incoming payment is as one panel: an icon and a title, a count of
 * confirmations, a bar, and a sentence about the wait. The words and the bar come from the same
 * progress object, so they agree with each other. It keeps no state of its own and follows
 * whatever progress its parent passes in.
 */
import type { ArrivalProgress } from '#/core/sync/arrival_progress';
import { ShrinkingLine } from '#/design_system/figures/shrinking_line';
import { CheckCircleFilledIcon, ClockIcon } from '#/design_system/icons/icons';
import { IncomingPaymentMessages } from '#/l10n/incoming_payment_messages';
import styles from './arrival_status.module.css';
import { arrivalTexts } from './arrival_texts';
import { ConfirmationBar } from './confirmation_bar';

/** When the money can be spent, and when nothing undoes the payment any more. */
export function ArrivalStatus({ progress }: { progress: ArrivalProgress }) {
  const { title, body } = arrivalTexts(progress);
  // The count is worked back from what is left: with finalAt 10 and blocksToFinal 7 it reads 3 of
  // 10.
  const { phase, finalAt, blocksToFinal } = progress;
  // Only the confirming phase has the clock, as money in the two later phases can be spent.
  const StatusIcon = phase === 'confirming' ? ClockIcon : CheckCircleFilledIcon;
  return (
    <div className={styles.panel} data-phase={phase} data-key="incoming_payment_status">
      <div className={styles.head}>
        <span className={styles.icon}>
          <StatusIcon size={18} />
        </span>
        <h3 className={styles.title}>
          <ShrinkingLine text={title} />
        </h3>
        <span className={styles.count}>
          {IncomingPaymentMessages.walletReceivedCount(finalAt - blocksToFinal, finalAt)}
        </span>
      </div>
      <ConfirmationBar progress={progress} />
      <p className={styles.body}>{body}</p>
    </div>
  );
}
