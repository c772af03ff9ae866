/*
 * Covers its parent with a card that says the wallet is still catching up. `useCovering` keeps the
 * overlay's siblings inert from mount to unmount, so the owner ends the cover by no longer
 * rendering it. The sync status decides only whether the connection line can be seen.
 */
import { useRef } from 'react';
import { ConnectingSyncStatus, NotConnectedSyncStatus, type SyncStatus } from '#/core/wallet/sync_status';
import { ViewMessages } from '#/l10n/view_messages';
import { tint } from '../theme/tint';
import { useCovering } from './use_covering';
import styles from './wallet_syncing_overlay.module.css';

interface WalletSyncingOverlayProps {
  /** The address of the coin's logo, see `coinLogo`. */
  readonly logoAsset: string;
  readonly networkName: string;
  readonly message: string;
  readonly syncStatus: SyncStatus;
}

/**
 * Custom properties for the style sheet, worked out once when the module loads. They are set on
 * the root of the overlay, from which everything inside inherits them.
 */
const tints = {
  '--glow-middle': tint(0x3834b6ff),
  '--glow-rim': tint(0x0f1a86f0),
  '--card-top': tint(0xeb0d1a32),
  '--card-bottom': tint(0xf5060d1c),
  '--card-border': tint(0x573c6eb4),
  '--card-light': tint(0x241a86f0),
  '--ring': tint(0x8050aaff),
  '--core-light': tint(0xff34b6ff),
  '--core': tint(0xff1a86f0),
  '--core-dark': tint(0xff0a63d6),
  '--core-shadow': tint(0x8c1a86f0),
  '--track': tint(0x38285aa0),
};

/** Covers its parent while the open wallet hasn't caught up with its chain. The screen says when that is. */
export function WalletSyncingOverlay(props: WalletSyncingOverlayProps) {
  const { logoAsset, networkName, message, syncStatus } = props;
  // Any status but these two counts as connected, also a class added later that extends neither.
  // The line is hidden with `visibility`, which keeps its room, so the card doesn't change its
  // height when the connection comes or goes.
  const isConnected = !(
    syncStatus instanceof NotConnectedSyncStatus || syncStatus instanceof ConnectingSyncStatus
  );
  const overlay = useRef<HTMLDivElement>(null);
  useCovering(overlay);
  return (
    <div ref={overlay} className={styles.overlay} style={tints} role="status">
      <div className={styles.card}>
        <div className={styles.badge}>
          <span className={styles.ring} />
          <span className={styles.ring} />
          <span className={styles.ring} />
          <img className={styles.core} src={logoAsset} alt="" />
        </div>
        <h2 className={styles.title}>{ViewMessages.walletSyncingTitle}</h2>
        <p className={styles.message}>{message}</p>
        <div className={styles.track} />
        <p className={styles.connection} style={{ visibility: isConnected ? 'visible' : 'hidden' }}>
          <span className={styles.dot} />
          {ViewMessages.walletSyncingConnected(networkName)}
        </p>
      </div>
    </div>
  );
}
