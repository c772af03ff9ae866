/*
 * Registers the journal store and the backup files' service, and with a cloud also the runner for
 * cloud restores. `newRunner` serves files and cloud alike: its runners share clock, profile,
 * registry, session and wallet ids, and differ in their journal and in who adopts the data. What
 * is fetched at the top must be registered before the call, while the rest is looked up when a
 * factory or callback runs.
 */
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { detachedWalletRestorerToken } from '../lifecycle/add/detached_wallet_restorer';
import { engineLeaseToken } from '../lifecycle/lend/engine_lease';
import { NewWalletIds } from '../lifecycle/unseen/new_wallet_ids';
import { activeProfileToken } from '../profile/active_profile';
import { walletRegistryToken } from '../registry/wallet_registry';
import { walletSessionManagerToken } from '../session/wallet_session_manager';
import { secureStorageToken } from '../storage/secure_storage';
import { collectorSetToken } from './collectors/collector_set';
import { FileBackupService } from './file/file_backup_service';
import { fileBackupServiceToken } from './file/file_backup_service_token';
import { cloudBackupDirectory } from './folder/cloud_backup_directory';
import { CloudRestoreRunner, type CloudRestoreRunnerParts } from './restore/cloud_restore_runner';
import { cloudRestoreRunnerToken } from './restore/cloud_restore_runner_token';
import { RestoreJournalStore, restoreJournalStoreToken } from './restore/restore_journal_store';
import { keystoreFingerprints } from './seeds/keystore_fingerprints';
import { walletSeedReaderToken } from './seeds/wallet_seed_reader';
import { cloudBackupServiceToken } from './sync/cloud_backup_service_token';

interface Restores {
  readonly hasCloud: boolean;
  /** Also true while the profile changes. */
  readonly decoyLoaded: () => boolean;
  /** Gets the reason. */
  readonly onLocalChange: (reason: string) => void;
}

/** Restores from the cloud, backup files, and restores from them. Needs the services of `initSeedCapture` and `initCollectors`. */
export function initRestores({ decoyLoaded, hasCloud, onLocalChange }: Restores): void {
  const device = sl.get(deviceToken);
  const { clock, files, jobs } = device;
  const profile = sl.get(activeProfileToken);
  const registry = sl.get(walletRegistryToken);
  const session = sl.get(walletSessionManagerToken);
  // One instance for all runners, so that ids for restored wallets come from the same place.
  const walletIds = new NewWalletIds({ files, clock, storage: sl.get(secureStorageToken) });
  const newRunner = (parts: Pick<CloudRestoreRunnerParts, 'adopt' | 'journal'>) =>
    new CloudRestoreRunner({
      ...parts,
      clock,
      profile,
      registry,
      session,
      walletIds,
      keystoreFingerprints: (wallets) => keystoreFingerprints(sl.get(walletSeedReaderToken), wallets),
      lease: sl.get(engineLeaseToken),
      restorer: sl.get(detachedWalletRestorerToken),
    });
  sl.registerLazySingleton(
    restoreJournalStoreToken,
    () => new RestoreJournalStore({ files, folder: cloudBackupDirectory(files), decoyLoaded }),
  );
  // Gets `newRunner` and not a finished runner, because the `adopt` and `journal` parts are left
  // for it to supply.
  sl.registerLazySingleton(
    fileBackupServiceToken,
    () =>
      new FileBackupService({
        clock,
        jobs,
        newRunner,
        onLocalChange,
        profile,
        registry,
        session,
        collectors: sl.get(collectorSetToken),
        seedReader: sl.get(walletSeedReaderToken),
      }),
  );
  // Without a cloud this function leaves the token unregistered, so check `hasCloud` before asking
  // for the runner.
  if (hasCloud) {
    sl.registerLazySingleton(cloudRestoreRunnerToken, () =>
      newRunner({
        // The service is looked up at adoption: making it earlier would also start the scheduler,
        // before any wallet is restored.
        adopt: (plan, restored) => sl.get(cloudBackupServiceToken).adoptRestore(plan, restored),
        journal: sl.get(restoreJournalStoreToken),
      }),
    );
  }
}
