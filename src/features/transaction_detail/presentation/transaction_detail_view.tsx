/*
 * Lays out the page for one transaction from the bloc's state and from what the caller already
 * knows, the tapped row and the recipient. While the bloc has a transfer, a hero and a details
 * card show it; without one a sentence says it is unavailable. The note card and the children
 * stand below in both cases, so the note stays within reach even when the transfer can't be shown.
 */
import type { ReactNode } from 'react';
import type { ActivityItem } from '#/core/wallet/activity_item';
import { ZareriScaffold } from '#/design_system/surfaces/zareri_scaffold';
import { usePrivatePayActivity } from '#/features/history/presentation/use_private_pay_activity';
import { HistoryMessages } from '#/l10n/history_messages';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { DetailsCard } from './details_card';
import type { TransactionDetailBloc } from './transaction_detail_bloc';
import styles from './transaction_detail_view.module.css';
import { TransactionHero } from './transaction_hero';
import { TransactionNoteCard } from './transaction_note_card';

interface TransactionDetailViewProps {
  readonly bloc: TransactionDetailBloc;
  /** The row that was tapped, if it was one. */
  readonly item: ActivityItem | null;
  /** To whom it went, where that is known. */
  readonly recipient: string | null;
  readonly onCopyId: (view: Element) => void;
  readonly onBack?: () => void;
  /** What follows below all that is known. */
  readonly children?: ReactNode;
}

export function TransactionDetailView({
  bloc,
  item,
  recipient,
  onCopyId,
  onBack,
  children,
}: TransactionDetailViewProps) {
  const transfer = useBlocState(bloc, (state) => state.transfer);
  // Without a row the counterpart is unknown, and nothing below then marks the transfer as one
  // side of a swap.
  const sold = item?.counterpart ?? null;
  // A swap hands over null instead of its transfer. The condition sits in the argument because a
  // hook has to run on every render.
  const privatePay = usePrivatePayActivity(sold ? null : transfer);
  return (
    <ZareriScaffold title={HistoryMessages.transaction} onBack={onBack}>
      <div className={styles.page}>
        {transfer ? (
          <>
            <TransactionHero transfer={transfer} sold={sold} privatePay={privatePay} />
            <DetailsCard
              transfer={transfer}
              item={item}
              privatePay={privatePay}
              recipient={recipient}
              onCopyId={onCopyId}
            />
          </>
        ) : (
          <p className={styles.unavailable}>{HistoryMessages.transactionUnavailable}</p>
        )}
        <TransactionNoteCard bloc={bloc} />
        {children}
      </div>
    </ZareriScaffold>
  );
}
