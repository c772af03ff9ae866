/*
 * Shows a transaction as a list of labels and values, leaving out lines that have nothing to tell.
 * The transfer gives most of them; the activity item adds what a single leg can't know, namely the
 * other side of a swap and a fee that was paid in a leg of its own. Amounts pass through
 * `shownAmount` or `ownFee` and then `textOf`, and rows through `DetailRow`, except for the
 * transaction id, which is shown whole with a button beside it.
 */
import type { ReactNode } from 'react';
import { assetForId } from '#/core/assets/asset_for_id';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { amountText } from '#/core/money/amount_text';
import type { PrivatePayActivity } from '#/core/private_pay/private_pay_activity';
import type { ActivityItem } from '#/core/wallet/activity_item';
import { confirmationThresholdFor } from '#/core/wallet/confirmation_threshold';
import type { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { isUnreadableZanoComment } from '#/core/wallet/zano/is_unreadable_zano_comment';
import { formatDateAndTime } from '#/design_system/figures/activity_time';
import { TransferStatusChip } from '#/design_system/figures/transfer_status_chip';
import { CopyIcon } from '#/design_system/icons/icons';
import { AccentSurface } from '#/design_system/surfaces/accent_surface';
import { tint } from '#/design_system/theme/tint';
import { type AssetAmount, shownAmount } from '#/features/history/presentation/shown_amount';
import { transferPrivacyLabel } from '#/features/history/presentation/transfer_labels';
import { HistoryMessages } from '#/l10n/history_messages';
import { DetailRow } from './detail_row';
import styles from './details_card.module.css';
import { ownFee } from './own_fee';

interface DetailsCardProps {
  readonly transfer: WalletTransfer;
  /** The row that it was opened from, with the transaction's other legs. */
  readonly item: ActivityItem | null;
  /**
   * Just its `detail` is used here; without one the payment line is left out.
   */
  readonly privatePay: PrivatePayActivity | null;
  /** Who got it. Null for what came in, and where nobody remembers. */
  readonly recipient: string | null;
  /**
   * The card copies nothing itself. It hands over the pressed button, and the caller does the
   * rest.
   */
  readonly onCopyId: (view: Element) => void;
}

const divider = tint(0x24325a96);

/** All that is known of a transaction, line by line. */
export function DetailsCard({ transfer, item, privatePay, recipient, onCopyId }: DetailsCardProps) {
  const { txId, assetId, confirmations, timestamp, privacy, comment } = transfer;
  // Decides the ticker, the number of confirmations asked for, and whether the comment is a memo.
  const asset = assetForId(assetId);
  // The leg that was given away in a swap. When there is one, it is told as sent and `transfer` as
  // received, and both lines take the place of the asset's.
  const sold = item?.counterpart ?? null;
  // A leg that is the fee wins over the fee noted on the transfer. In a swap of tdUSD whose ZANO
  // leg holds 10^10 units, that leg gives "0.01 ZANO". `ownFee` may give nothing, and then there
  // is no fee line.
  const fee = item?.feeLeg ? shownAmount(item.feeLeg) : ownFee(transfer, sold);
  const privacyLabel = transferPrivacyLabel(privacy);
  // Sets the label and also skips the check for unreadable text, which is made for Zano comments:
  // a memo is shown whenever it isn't empty.
  const isMemo = asset.id === nativeAsset(CoinType.zcash).id;
  return (
    <AccentSurface variant="card" padding="4px 18px">
      <dl className={styles.details} style={{ '--divider': divider }}>
        {privatePay?.detail && (
          <DetailRow label={HistoryMessages.detailPayment}>{privatePay.detail}</DetailRow>
        )}
        {recipient !== null && <DetailRow label={HistoryMessages.detailTo}>{namesIn(recipient)}</DetailRow>}
        <DetailRow label={HistoryMessages.detailDate}>{formatDateAndTime(timestamp)}</DetailRow>
        {transfer.isUnsent ? (
          <DetailRow label={HistoryMessages.detailStatus}>{HistoryMessages.notSent}</DetailRow>
        ) : (
          <>
            <DetailRow label={HistoryMessages.detailStatus}>
              <TransferStatusChip confirmations={confirmations} required={confirmationThresholdFor(asset)} />
            </DetailRow>
            <DetailRow label={HistoryMessages.detailConfirmations}>{`${confirmations}`}</DetailRow>
          </>
        )}
        {sold ? (
          <>
            <DetailRow label={HistoryMessages.sent}>{textOf(shownAmount(sold))}</DetailRow>
            <DetailRow label={HistoryMessages.received}>{textOf(shownAmount(transfer))}</DetailRow>
          </>
        ) : (
          <DetailRow label={HistoryMessages.detailAsset}>{asset.ticker}</DetailRow>
        )}
        {fee && <DetailRow label={HistoryMessages.networkFee}>{textOf(fee)}</DetailRow>}
        {privacyLabel && <DetailRow label={HistoryMessages.detailPrivacy}>{privacyLabel}</DetailRow>}
        {comment !== '' && (isMemo || !isUnreadableZanoComment(comment)) && (
          <DetailRow
            label={isMemo ? HistoryMessages.detailMemo : HistoryMessages.detailComment}
            mostLines={4}
          >
            {comment}
          </DetailRow>
        )}
        <div className={styles.id}>
          <dt>{HistoryMessages.detailTransactionId}</dt>
          <dd className={styles.whole} translate="no">
            {txId}
          </dd>
          <dd className={styles.copy}>
            <button
              type="button"
              className="icon-button"
              aria-label={HistoryMessages.copyTransactionId}
              data-key="tx_detail_copy_id"
              data-ripple
              onClick={({ currentTarget }) => onCopyId(currentTarget)}
            >
              <CopyIcon size={18} />
            </button>
          </dd>
        </div>
      </dl>
    </AccentSurface>
  );
}

/**
 * From atomic units to text with the ticker: 25,000 units of tdUSD become "2.5 tdUSD".
 */
function textOf({ amount, asset }: AssetAmount): string {
  return amountText(amount, asset);
}

/** "Sarah @sarah": each name by itself, or the alias after a Hebrew one would read "sarah@". */
function namesIn(recipient: string): readonly ReactNode[] {
  return recipient.split(/( )(?=@\S+$)/).map((name) => <bdi key={name}>{name}</bdi>);
}
