import { groupActivity } from '#/core/wallet/group_activity';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { initSampleAssets, sampleTransfers } from '../testing/sample_activity';
import { TransactionRow } from './transaction_row';

initSampleAssets();
const now = new Date();
const note = 'Rent for the flat in the old town, with the deposit for the keys';

export default function TransactionRows({ coin }: GalleryPageProps) {
  const items = groupActivity(sampleTransfers(coin, now.getTime()));
  const [first] = items;
  return (
    <Samples>
      {first && (
        <Sample title="New, with a note">
          <TransactionRow item={first} now={now} note={note} isNew onTap={() => {}} />
        </Sample>
      )}
      <Sample title="All kinds">
        {items.map((item) => (
          <TransactionRow key={item.transfer.txId} item={item} now={now} onTap={() => {}} />
        ))}
      </Sample>
    </Samples>
  );
}
