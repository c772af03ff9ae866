/*
 * Connects a route to the view of one transaction. The id comes from the route's parameters and
 * the transfer, if known, from what was passed along; with both it creates the bloc, starts it and
 * has it refreshed for as long as the page is mounted. The shield card and the recipient depend on
 * the bloc's transfer, so on a page opened by the id alone they wait until one is found.
 */
import { useEffect } from 'react';
import { ActivityItem } from '#/core/wallet/activity_item';
import { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { useCopy } from '#/design_system/controls/use_copy';
import { HistoryMessages } from '#/l10n/history_messages';
import { sl } from '#/toolkit/locator';
import type { RouteMatch } from '#/toolkit/navigation/route_definition';
import { useRoute } from '#/toolkit/navigation/use_route';
import { startPeriodicTimer } from '#/toolkit/timers';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { ShieldReceiptCard } from './shield_receipt_card';
import { transactionDetailBlocToken } from './transaction_detail_bloc';
import { TransactionDetailRefreshed, TransactionDetailStarted } from './transaction_detail_event';
import { TransactionDetailView } from './transaction_detail_view';
import { useRecipient } from './use_recipient';

export { initTransactionDetailDependencies as register } from '../injection_container';

const refreshPeriodMs = 5_000;

/** One transaction of the open wallet. `extra` is the row that was tapped, or a transfer. */
export default function TransactionDetailPage({ parameters, extra }: RouteMatch) {
  const { txId = '' } = parameters;
  const route = useRoute();
  const { copy } = useCopy();
  const item = extra instanceof ActivityItem ? extra : null;
  // Anything else in extra gives null, and the bloc then looks the id up in the cache.
  const given = extra instanceof WalletTransfer ? extra : (item?.transfer ?? null);
  const bloc = useBloc(
    () => sl.get(transactionDetailBlocToken, { txId, transfer: given }),
    (bloc) => bloc.add(new TransactionDetailStarted()),
  );
  // The effect returns what startPeriodicTimer gives, so React calls it as the cleanup when the
  // page goes or the bloc changes.
  useEffect(
    () => startPeriodicTimer(refreshPeriodMs, () => bloc.add(new TransactionDetailRefreshed())),
    [bloc],
  );
  const transfer = useBlocState(bloc, (state) => state.transfer);
  // Compared with false, so that a transfer that is not there yet does not count as sent:
  // undefined is not false.
  const recipient = useRecipient(txId, transfer?.incoming === false);
  return (
    <TransactionDetailView
      bloc={bloc}
      item={item}
      recipient={recipient}
      onCopyId={(view) => copy(view, txId, HistoryMessages.transactionIdCopied)}
      onBack={route.canPop ? () => route.close() : undefined}
    >
      {transfer && <ShieldReceiptCard transfer={transfer} />}
    </TransactionDetailView>
  );
}
