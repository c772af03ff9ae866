import { assetForId } from '#/core/assets/asset_for_id';
import { CoinType } from '#/core/coins/coin_type';
import type { ActivityItem } from '#/core/wallet/activity_item';
import { confirmationThresholdFor } from '#/core/wallet/confirmation_threshold';
import { formatGroupedRowTime, formatRelativeTime } from '#/design_system/figures/activity_time';
import { TransferStatusChip } from '#/design_system/figures/transfer_status_chip';
import { AccentSurface } from '#/design_system/surfaces/accent_surface';
import { AmountLine } from './amount_line';
import { describeActivity } from './describe_activity';
import { shownAmount } from './shown_amount';
import styles from './transaction_row.module.css';
import { TypeCircle } from './type_circle';
import { usePrivatePayActivity } from './use_private_pay_activity';

interface TransactionRowProps {
  readonly item: ActivityItem;
  /** It came in with the last refresh. */
  readonly isNew?: boolean;
  /** What the user noted about it, where that is to show. */
  readonly note?: string | null;
  readonly now?: Date;
  /** The row stands below the name of its day. */
  readonly groupedTime?: boolean;
  readonly hideAmounts?: boolean;
  readonly onTap?: () => void;
}

/** One row of activity: what happened, how much it moved, and when, or how far it is from being final. */
export function TransactionRow({
  item,
  isNew = false,
  note = null,
  now = new Date(),
  groupedTime = false,
  hideAmounts = false,
  onTap,
}: TransactionRowProps) {
  const { kind, transfer, counterpart } = item;
  const { confirmations, incoming, purpose, timestamp } = transfer;
  const asset = assetForId(transfer.assetId);
  const threshold = confirmationThresholdFor(asset);
  const privatePay = usePrivatePayActivity(kind === 'sent' ? transfer : null);
  const { title, subtitle } = describeActivity(item, note, privatePay);

  const time = (groupedTime ? formatGroupedRowTime : formatRelativeTime)(timestamp, now);
  const isFinal = confirmations >= threshold;
  const figures = [
    counterpart && (
      <AmountLine key="sold" {...shownAmount(counterpart)} incoming={false} hidden={hideAmounts} />
    ),
    <AmountLine key="amount" {...shownAmount(transfer)} incoming={incoming} hidden={hideAmounts} />,
    // A new one each time: a longer one begins further left, and nothing is to move.
    <span key={isFinal ? time : confirmations} className={styles.time}>
      {isFinal ? time : <TransferStatusChip confirmations={confirmations} required={threshold} />}
    </span>,
  ].filter((figure) => figure !== null);
  return (
    <div className={styles.frame} data-new={isNew}>
      <AccentSurface variant="row" padding="13px 14px" viewKey={`tx_row_${transfer.txId}`} onTap={onTap}>
        <span className={styles.row}>
          <TypeCircle
            kind={kind}
            purpose={purpose}
            isPrivatePayment={privatePay !== null}
            coin={asset.chainCoin ?? CoinType.zano}
          />
          <span className={styles.texts}>
            <span className={styles.line} data-alone={subtitle === null}>
              <span className={styles.title}>{title}</span>
              <span className={styles.figures}>{subtitle === null ? figures : figures[0]}</span>
            </span>
            {subtitle !== null && (
              <span className={styles.line}>
                <bdi className={styles.subtitle}>{subtitle}</bdi>
                <span className={styles.figures}>{figures.slice(1)}</span>
              </span>
            )}
          </span>
        </span>
      </AccentSurface>
    </div>
  );
}
