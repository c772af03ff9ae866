/*
 * Loads the backup code only when there is a backup, registers it, and then has the `DecoyBackup`
 * from the locator remove the wallets. Without a backup it does nothing.
 */
import { sl } from '#/toolkit/locator';
import type { WalletRecord } from '../../registry/wallet_record';
import { isBackupThere } from '../is_backup_there';
import { decoyBackupToken } from './decoy_backup_token';

/** These decoy wallets were deleted: the backup forgets them too. */
export default async function forgetDecoys(decoys: readonly WalletRecord[]): Promise<void> {
  if (await isBackupThere()) {
    const { initCloudBackup } = await import('../init_cloud_backup');
    sl.registerOnce(initCloudBackup);
    await sl.get(decoyBackupToken).remove(decoys);
  }
}
