/*
 * Shows the syncing overlay for the coin that the gallery passes in. The relative wrapper is the
 * parent it covers. The figures 1 and 2 don't reach the screen, as the overlay looks only at the
 * status's class.
 */
import { SyncingSyncStatus } from '#/core/wallet/sync_status';
import type { GalleryPageProps } from '../gallery/gallery';
import { coinLogo } from '../theme/coin_pictures';
import { WalletSyncingOverlay } from './wallet_syncing_overlay';

export default function WalletSyncing({ coin }: GalleryPageProps) {
  return (
    <div style={{ position: 'relative', height: '100%' }}>
      <WalletSyncingOverlay
        logoAsset={coinLogo(coin)}
        networkName={coin.displayName}
        message="Your activity will appear once your wallet has caught up with the network."
        syncStatus={new SyncingSyncStatus({ current: 1, target: 2 })}
      />
    </div>
  );
}
