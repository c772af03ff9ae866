/*
 * Puts one activity item into a title and an optional subtitle, where a detail from the user's
 * note, the private payment or the transfer follows the privacy label.
 */
import { assetForId } from '#/core/assets/asset_for_id';
import type { PrivatePayActivity } from '#/core/private_pay/private_pay_activity';
import type { ActivityItem } from '#/core/wallet/activity_item';
import { HistoryMessages } from '#/l10n/history_messages';
import { transferPrivacyLabel, transferTitle } from './transfer_labels';

interface ActivityText {
  readonly title: string;
  readonly subtitle: string | null;
}

/** A row of activity in words. The user's own note says more about it than anything else. */
export function describeActivity(
  item: ActivityItem,
  note: string | null,
  privatePay: PrivatePayActivity | null,
): ActivityText {
  const { kind, transfer } = item;
  const { privacy, purpose } = transfer;
  const privacyText = purpose === null ? transferPrivacyLabel(privacy) : null;
  // A note equal to the private payment's own is dropped here, so that the payment's detail shows
  // instead. A blank one becomes '' and falls through the || below in the same way.
  const ownNote = note?.trim() === privatePay?.note ? null : note?.trim();
  const detail = ownNote || detailOf(item, privatePay);
  const title = kind === 'swapped' ? HistoryMessages.swapped : transferTitle(transfer);
  return {
    title: privatePay ? HistoryMessages.privatePay : title,
    subtitle: [privacyText, detail].filter(Boolean).join(' · ') || null,
  };
}

function detailOf(
  { transfer, counterpart }: ActivityItem,
  privatePay: PrivatePayActivity | null,
): string | null {
  if (counterpart) {
    // The counterpart is what was given and the transfer what came in, so the order of this array
    // decides how the pair reads.
    const [sold, bought] = [counterpart, transfer].map(({ assetId }) => assetForId(assetId).ticker);
    return HistoryMessages.historySwapPair(sold ?? '', bought ?? '');
  }
  if (privatePay) {
    return privatePay.detail;
  }
  return transfer.isFeeOnly && transfer.purpose === 'unstake' ? HistoryMessages.networkFee : null;
}
