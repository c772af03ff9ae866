/*
 * Renders the recent activity section in six samples. They share one set of props and override
 * only what differs, so the attributes of a sample name its whole deviation from the plain case.
 * The transfers come from the sample home state of the coin that the gallery passes in.
 */
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { initSampleAssets } from '#/features/history/testing/sample_activity';
import { sampleHomeState } from '../../testing/sample_home_state';
import { RecentActivitySection } from './recent_activity_section';

initSampleAssets();
const actions = { viewAll: () => {}, open: () => {} };

export default function RecentActivityGallery({ coin }: GalleryPageProps) {
  const { recentTransfers: transfers } = sampleHomeState(coin);
  // With all flags false, the section shows just its rows. The unavailable, sought and plain notes
  // need an empty list as well, which is why those samples also override the transfers.
  const section = { transfers, unavailable: false, sought: false, offline: false, hidden: false, actions };
  return (
    <Samples>
      <Sample title="Full">
        <RecentActivitySection {...section} />
      </Sample>
      <Sample title="Hidden, offline">
        <RecentActivitySection {...section} hidden offline />
      </Sample>
      <Sample title="Empty">
        <RecentActivitySection {...section} transfers={[]} />
      </Sample>
      <Sample title="Not read yet">
        <RecentActivitySection {...section} transfers={[]} sought />
      </Sample>
      <Sample title="Out of reach">
        <RecentActivitySection {...section} transfers={[]} unavailable />
      </Sample>
      <Sample title="Empty, offline">
        <RecentActivitySection {...section} transfers={[]} offline />
      </Sample>
    </Samples>
  );
}
