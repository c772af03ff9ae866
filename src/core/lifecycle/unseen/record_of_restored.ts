import { chainCapabilities } from '#/config/chain_capabilities';
import type { NewWalletRecord } from '../../registry/wallet_record';
import type { BackedUpWallet } from './backed_up_wallet';

/** How a list shows a wallet that came back from a backup. */
export function recordOfRestored(
  { coin, createdAt, displayName, nameSetByUser, passphrase }: BackedUpWallet,
  id: string,
  receiveAddress: string,
): NewWalletRecord {
  return {
    id,
    coin,
    createdAt,
    displayName,
    nameSetByUser,
    receiveAddress,
    restorePending: chainCapabilities[coin.name].restoreScans,
    hasPassphrase: passphrase !== '',
  };
}
