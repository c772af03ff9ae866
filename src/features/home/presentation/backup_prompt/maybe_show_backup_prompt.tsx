import { activeWalletStoreToken } from '#/core/registry/active_wallet_store';
import { type BackupPromptStore, backupPromptStoreToken } from '#/core/wallet_data/backup_prompt_store';
import { seedBackupCheckToken } from '#/core/wallet_data/seed_backup_check';
import { showCardSheet } from '#/design_system/surfaces/card_sheet';
import { BackupPromptMessages } from '#/l10n/backup_prompt_messages';
import { sl } from '#/toolkit/locator';
import type { Router } from '#/toolkit/navigation/router';
import { storeAside } from '../../domain/store_aside';
import { type BackupPromptChoice, BackupPromptView } from './backup_prompt_view';

const locations: Record<BackupPromptChoice, string> = {
  showSeed: '/settings/view-seed',
  cloudBackup: '/settings/cloud-backup',
};

/** The wallets that are being looked at, whichever screen asked. */
const checking = new Set<string>();

/**
 * Asks the user to back up the open wallet's seed if that lies nowhere else. It asks rarely, and only over the home
 * itself. Resolves when the sheet has closed, or there was none.
 *
 * @param canShow Asked last, when everything else speaks for it.
 */
export async function maybeShowBackupPrompt(router: Router, canShow: () => boolean): Promise<void> {
  const prompts = sl.get(backupPromptStoreToken);
  const check = sl.get(seedBackupCheckToken);
  const wallets = sl.get(activeWalletStoreToken);
  const walletId = wallets.activeWalletId;
  if (walletId === null || checking.has(walletId) || !isTime(prompts, walletId)) {
    return;
  }
  const isStillOpen = () => wallets.activeWalletId === walletId;

  checking.add(walletId);
  const { needsBackup, cloudBackupOn } = await check
    .forWallet(walletId)
    .finally(() => checking.delete(walletId));
  const isHomeInFront = router.location.value?.path === '/';
  if (!needsBackup || !isHomeInFront || !isStillOpen() || !canShow()) {
    return;
  }
  const isFirst = prompts.isFirst(walletId);
  storeAside(prompts.markShown(walletId));

  const offered = cloudBackupOn ? 'on' : 'off';
  const choice = await showCardSheet<BackupPromptChoice>(
    router,
    BackupPromptMessages.title,
    (route) => (
      <BackupPromptView
        isFirst={isFirst}
        cloudBackup={check.readCloudStatus && offered}
        onChoose={(choice) => route.close(choice)}
      />
    ),
    { opensByItself: true },
  );
  if (choice && isStillOpen()) {
    void router.push(locations[choice]);
  }
}

/** The first prompt of a wallet waits for no other. */
function isTime(prompts: BackupPromptStore, walletId: string): boolean {
  return prompts.isDue(walletId) && (prompts.isFirst(walletId) || prompts.capAllows);
}
