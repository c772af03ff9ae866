/*
 * Turns a count of confirmations into a small label, whose `data-status` lets the stylesheet tell
 * the states apart.
 */
import { KitMessages } from '#/l10n/kit_messages';
import styles from './transfer_status_chip.module.css';

interface TransferStatusChipProps {
  readonly confirmations: number;
  /** How many make the transfer final. */
  readonly required: number;
}

export function TransferStatusChip({ confirmations, required }: TransferStatusChipProps) {
  const [status, text] = describe(confirmations, required);
  return (
    <bdi className={styles.chip} data-status={status}>
      {text}
    </bdi>
  );
}

function describe(confirmations: number, required: number): [status: string, text: string] {
  // Tested first, so that 0 of 0 counts as confirmed, not as pending; only its text differs from
  // that of 2 of 0.
  if (confirmations >= required) {
    return ['confirmed', confirmations < 1 ? KitMessages.transferComplete : KitMessages.transferConfirmed];
  }
  // With 10 required, 3 gives 'pending' with both numbers, while 0 or less gives 'pool'.
  return confirmations > 0
    ? ['pending', KitMessages.historyStatusPending(confirmations, required)]
    : ['pool', KitMessages.transferPending];
}
