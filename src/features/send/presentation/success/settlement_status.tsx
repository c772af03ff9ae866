import { TransferStatusChip } from '#/design_system/figures/transfer_status_chip';
import { useNow } from '#/toolkit/use_now';
import type { SendConfirmationProgress } from '../../domain/send_confirmation_progress';
import styles from './settlement_status.module.css';
import { settlementText } from './settlement_text';

/** Counts down between two looks at the chain. */
export function SettlementStatus({ progress }: { progress: SendConfirmationProgress }) {
  const { confirmations, target } = progress;
  const now = useNow(confirmations > 0 && confirmations < target);
  const text = settlementText(progress, now);
  return (
    <div className={styles.status} data-key="send_success_status">
      <TransferStatusChip confirmations={confirmations} required={target} />
      {text !== null && <span>{text}</span>}
    </div>
  );
}
