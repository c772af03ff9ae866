/*
 * Shows the transaction view with sample activity of the given coin, a fixed note and a fixed
 * recipient. The sample bloc gets the same start event as on the real page, and the copy and back
 * handlers do nothing.
 */
import { groupActivity } from '#/core/wallet/group_activity';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { initSampleAssets, sampleTransfers } from '#/features/history/testing/sample_activity';
import { useBloc } from '#/toolkit/use_bloc';
import { sampleDetailBloc } from '../testing/sample_detail_bloc';
import { TransactionDetailStarted } from './transaction_detail_event';
import { TransactionDetailView } from './transaction_detail_view';

// Runs on import, and so before the samples are first built in a render.
initSampleAssets();

/** What the user sent, or gave for something else. */
export default function TransactionDetail({ coin }: GalleryPageProps) {
  const items = groupActivity(sampleTransfers(coin));
  // Prefers a swap, then takes the second item, and is null when there are fewer than two. The
  // bloc then gets no transfer either.
  const item = items.find(({ kind }) => kind === 'swapped') ?? items[1] ?? null;
  const bloc = useBloc(
    () => sampleDetailBloc(item?.transfer ?? null, { note: 'Rent for the flat in the old town' }),
    (bloc) => bloc.add(new TransactionDetailStarted()),
  );
  return (
    <TransactionDetailView
      bloc={bloc}
      item={item}
      recipient="Grandmother Wilhelmina @wilhelmina"
      onCopyId={() => {}}
      onBack={() => {}}
    />
  );
}
