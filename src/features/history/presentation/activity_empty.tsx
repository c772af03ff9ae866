/*
 * Fills the history page when there are no transactions and offers to receive funds instead. The
 * text depends on the swap flag, so that swaps aren't mentioned where they are turned off.
 */
import { FeatureFlags } from '#/config/feature_flags';
import { ReceiptIcon } from '#/design_system/icons/icons';
import { EmptyView } from '#/design_system/views/empty_view';
import { HistoryMessages } from '#/l10n/history_messages';

export function ActivityEmpty({ onReceive }: { onReceive: () => void }) {
  const { historyEmptyBody, historyEmptyBodyWithoutSwap } = HistoryMessages;
  return (
    <EmptyView
      title={HistoryMessages.historyEmptyTitle}
      icon={ReceiptIcon}
      message={FeatureFlags.enableSwap ? historyEmptyBody : historyEmptyBodyWithoutSwap}
      actionLabel={HistoryMessages.receiveFunds}
      onAction={onReceive}
    />
  );
}
