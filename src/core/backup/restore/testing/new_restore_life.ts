/*
 * Extends the wallet test fixture with what a cloud restore needs: a profile, a hook, and
 * factories for journal stores and runners. All that the factories make works on the same files,
 * clock, registry and repository, so a second runner or store finds what the first one left, as
 * after a restart of the app.
 */
import type { CoinType } from '../../../coins/coin_type';
import { newWalletLife } from '../../../lifecycle/testing/new_wallet_life';
import { NewWalletIds } from '../../../lifecycle/unseen/new_wallet_ids';
import { ActiveProfile } from '../../../profile/active_profile';
import { seedRecord } from '../../format/testing/seed_texts';
import { CloudRestoreRunner, type CloudRestoreRunnerParts } from '../cloud_restore_runner';
import { RestoreJournalStore } from '../restore_journal_store';

/** An unlocked app whose engines restore every phrase to the address that the test backups name. */
export function newRestoreLife() {
  const life = newWalletLife();
  const { build, device, registry, repository, session, storage } = life;
  const { clock, files } = device;
  const profile = new ActiveProfile();
  const newJournal = () =>
    new RestoreJournalStore({
      files,
      folder: '/support/cloud_backup',
      // Asked at each call, so a test may switch the profile after the store was made.
      decoyLoaded: () => profile.isDecoy || profile.changing,
    });
  /** Called when a wallet begins to be made. */
  const hooks = { onRestore: (_coin: CoinType) => {} };
  build.prepare = (wallet) => {
    // Depends on the coin's name alone, so each test phrase of a coin restores to one address.
    wallet.address = seedRecord(`<${wallet.coin.name}>`).expectedAddress;
    // Looked up on the object each time, so a test can replace `onRestore` later.
    hooks.onRestore(wallet.coin);
  };
  const newRunner = (parts: Pick<CloudRestoreRunnerParts, 'adopt' | 'journal'>) =>
    new CloudRestoreRunner({
      ...parts,
      clock,
      profile,
      registry,
      session,
      // No wallet with a key file is reported as being here.
      keystoreFingerprints: async () => new Map(),
      lease: repository,
      restorer: repository,
      walletIds: new NewWalletIds({ files, storage, clock }),
    });
  return { ...life, hooks, newJournal, newRunner, profile };
}
