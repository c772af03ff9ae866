import { CoinType } from '#/core/coins/coin_type';
import { coinLogo } from '../theme/coin_pictures';
import { WalletSyncingOverlay } from './wallet_syncing_overlay';

export default function WalletSyncing() {
  return (
    <>
      <div style={{ position: 'relative', height: 560 }}>
        <WalletSyncingOverlay
          logoAsset={coinLogo(CoinType.zano)}
          networkName="Zano"
          message="Your activity will appear once your wallet has caught up with the network."
        />
      </div>
      <div style={{ position: 'relative', height: 560 }}>
        <WalletSyncingOverlay
          logoAsset={coinLogo(CoinType.monero)}
          networkName="test network with a very long name"
          message="Sending is possible after that."
        />
      </div>
    </>
  );
}
