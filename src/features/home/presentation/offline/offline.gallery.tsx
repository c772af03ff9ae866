/*
 * Shows the offline banner, the node banner and the offline view in the gallery, in fixed states
 * that no real connection drives. The banners cover a known and an unknown last sync and both
 * troubles of a node. For the offline view one flag sets everything: it is either being checked
 * above a tab bar with no way back, or idle with a back button.
 */
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { sampleConnection } from '../../testing/sample_connection';
import { NodeBanner } from './node_banner';
import { OfflineBanner } from './offline_banner';
import { OfflineView } from './offline_view';

const nothing = () => {};
/**
 * 86,400,000 ms are 24 hours. It is taken once, when the module loads, so the samples share one
 * moment.
 */
const yesterday = new Date(Date.now() - 86_400_000);

/**
 * The coin matters to the node banners alone. The offline view gets a positioned box with a height
 * of its own, because it fills its parent.
 */
export default function OfflineGallery({ coin }: GalleryPageProps) {
  return (
    <Samples>
      <Sample title="On the home">
        <OfflineBanner lastSyncedAt={yesterday} retrying={false} onRetry={nothing} />
      </Sample>
      <Sample title="On the home of a wallet that was never synced, being checked">
        <OfflineBanner lastSyncedAt={null} retrying onRetry={nothing} />
      </Sample>
      {(['unreachable', 'behind'] as const).map((state) => (
        <Sample key={state} title={`On the home of a wallet whose node is ${state}`}>
          <NodeBanner
            connection={sampleConnection(coin, state)}
            lastSyncedAt={yesterday}
            onDetails={nothing}
          />
        </Sample>
      ))}
      {[false, true].map((retrying) => (
        <Sample key={`${retrying}`} title={retrying ? 'Over a main page, being checked' : 'Over a page'}>
          <div style={{ position: 'relative', height: 560, margin: '0 -20px' }}>
            <OfflineView
              retrying={retrying}
              onRetry={nothing}
              onBack={retrying ? undefined : nothing}
              overTabBar={retrying}
            />
          </div>
        </Sample>
      ))}
    </Samples>
  );
}
