/*
 * Shows the hero and the details card for the sample transfers of the chosen coin. The transfers
 * are grouped into activity items first, which gives the hero the counterpart of a swap. Private
 * pay is passed as null and doesn't appear here.
 */
import { groupActivity } from '#/core/wallet/group_activity';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Samples } from '#/design_system/gallery/samples';
import { initSampleAssets, sampleTransfers } from '#/features/history/testing/sample_activity';
import { DetailsCard } from './details_card';
import { TransactionHero } from './transaction_hero';

// Runs on import, so the assets are there before a sample is rendered.
initSampleAssets();

export default function TransactionKinds({ coin }: GalleryPageProps) {
  return (
    <Samples>
      {groupActivity(sampleTransfers(coin)).map((item) => (
        <section key={item.transfer.txId}>
          <TransactionHero transfer={item.transfer} sold={item.counterpart} privatePay={null} />
          <br />
          <DetailsCard
            transfer={item.transfer}
            item={item}
            privatePay={null}
            recipient={item.kind === 'sent' ? 'ltdznn…9fE2xQ' : null}
            onCopyId={() => {}}
          />
        </section>
      ))}
    </Samples>
  );
}
