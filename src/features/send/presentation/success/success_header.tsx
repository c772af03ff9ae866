import { formatDateAndTime } from '#/design_system/figures/activity_time';
import { BlockedIcon, CheckIcon } from '#/design_system/icons/icons';
import { SendMessages } from '#/l10n/send_messages';
import { useStepFocus } from '#/toolkit/navigation/use_step_focus';
import type { SendConfirmationProgress } from '../../domain/send_confirmation_progress';
import { SettlementStatus } from './settlement_status';
import styles from './success_header.module.css';

interface SuccessHeaderProps {
  readonly sentAt: Date | null;
  /** Null until the activity lists the payment. */
  readonly progress: SendConfirmationProgress | null;
  readonly hasFailed: boolean;
}

export function SuccessHeader({ hasFailed, sentAt, progress }: SuccessHeaderProps) {
  const heading = useStepFocus();
  return (
    <header className={styles.header}>
      <div className={styles.badge} data-key="send_success_badge" data-failed={hasFailed}>
        {hasFailed ? <BlockedIcon size={28} /> : <CheckIcon size={28} />}
      </div>
      <h1 ref={heading} className={styles.title} tabIndex={-1}>
        {hasFailed ? SendMessages.failedOnChain : SendMessages.sent}
      </h1>
      {sentAt && (
        <p className={styles.date} data-key="send_success_date">
          {formatDateAndTime(sentAt)}
        </p>
      )}
      <div className={styles.news}>
        {hasFailed ? (
          <p className={styles.date}>{SendMessages.onlyFeeSpent}</p>
        ) : (
          progress && <SettlementStatus progress={progress} />
        )}
      </div>
    </header>
  );
}
