import type { NodeConnection } from '#/core/session/node_connection';
import { CloudOffIcon } from '#/design_system/icons/icons';
import { HomeMessages } from '#/l10n/home_messages';
import { HomeBanner } from './home_banner';
import styles from './home_banner.module.css';
import { offlineWhen } from './offline_when';

interface NodeBannerProps {
  readonly connection: NodeConnection;
  /** When the wallet last had all that the chain knew. */
  readonly lastSyncedAt: Date | null;
  readonly onDetails: () => void;
}

/** Says that the figures below it are old, and whose fault it is. Nothing while the node is well. */
export function NodeBanner({ connection, lastSyncedAt, onDetails }: NodeBannerProps) {
  const texts = describe(connection, lastSyncedAt);
  return (
    texts && (
      // A new one for each trouble: it can be higher, and nothing is to move.
      <HomeBanner key={connection.state} {...texts} icon={CloudOffIcon} viewKey="node_banner">
        <button
          type="button"
          className={styles.button}
          data-key="node_banner_details"
          data-ripple
          onClick={onDetails}
        >
          {HomeMessages.nodeBannerDetails}
        </button>
      </HomeBanner>
    )
  );
}

function describe({ blocksBehind, node, state }: NodeConnection, lastSyncedAt: Date | null) {
  switch (state) {
    case 'unreachable':
      return {
        title: HomeMessages.nodeBannerFailed(node.label),
        body: lastSyncedAt
          ? HomeMessages.offlineBannerFrom(offlineWhen(lastSyncedAt))
          : HomeMessages.nodeBannerUnread,
      };
    case 'behind':
      return {
        title: HomeMessages.nodeBannerBehind(node.label, blocksBehind),
        body: HomeMessages.nodeBannerBehindBody,
      };
    default:
      return null;
  }
}
