/*
 * Registers the objects that carry seed phrases from the wallets into the sealed outbox. The
 * factories run when something first asks for their token and look up each other through `sl`, so
 * their order in `initSeedCapture` matters little. The device, session manager and secure storage
 * are looked up at once and have to be registered before it is called. `newSeedOutbox` and
 * `newSeedCapture` take the folder or the stores as arguments, so a second outbox or service can
 * be built around the same keysets, readers and verifier.
 */
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { secureRandom } from '../../crypto/secure_random';
import { engineLeaseToken } from '../../lifecycle/lend/engine_lease';
import { newUnseenWallets } from '../../lifecycle/unseen/new_unseen_wallets';
import { openPaymentsToken } from '../../payments/open_payments';
import { activeProfileToken } from '../../profile/active_profile';
import { walletRegistryToken } from '../../registry/wallet_registry';
import { secretGeneratorToken } from '../../security/secret_generator';
import { walletSessionManagerToken } from '../../session/wallet_session_manager';
import { secureStorageToken } from '../../storage/secure_storage';
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import { cloudBackupDirectory, prepareCloudBackupDirectory } from '../folder/cloud_backup_directory';
import { MethodChannelOsBackupExclusion } from '../folder/method_channel_os_backup_exclusion';
import { osBackupExclusionToken } from '../folder/os_backup_exclusion';
import { BackupKeysetStore, backupKeysetStoreToken } from './backup_keyset_store';
import type { CaptureStores } from './capture_commit';
import { EngineWalletSecretReader, walletSecretReaderToken } from './engine_wallet_secret_reader';
import { SeedCaptureService } from './seed_capture_service';
import { seedCaptureServiceToken } from './seed_capture_service_token';
import { SeedCoverageStore, seedCoverageStoreToken } from './seed_coverage_store';
import { SeedOutbox, seedOutboxToken } from './seed_outbox';
import { TempRestoreVerifier, tempRestoreVerifierToken } from './temp_restore_verifier';
import { WalletSeedReader, walletSeedReaderToken } from './wallet_seed_reader';

/** Phrases on their way into the backup. */
export function initSeedCapture(): void {
  const device = sl.get(deviceToken);
  const { clock, files } = device;
  const folder = cloudBackupDirectory(files);
  const session = sl.get(walletSessionManagerToken);
  const storage = sl.get(secureStorageToken);
  sl.registerLazySingleton(osBackupExclusionToken, () => new MethodChannelOsBackupExclusion(device.channels));
  sl.registerLazySingleton(backupKeysetStoreToken, () => new BackupKeysetStore(storage));
  sl.registerLazySingleton(seedOutboxToken, () => newSeedOutbox(folder));
  // Gets the same folder as the outbox: what the coverage says is captured has to match the sealed
  // files that lie there.
  sl.registerLazySingleton(seedCoverageStoreToken, () => new SeedCoverageStore(files, folder));
  sl.registerLazySingleton(walletSecretReaderToken, () => new EngineWalletSecretReader(device));
  sl.registerLazySingleton(
    tempRestoreVerifierToken,
    () =>
      new TempRestoreVerifier({
        files,
        clock,
        secrets: sl.get(secretGeneratorToken),
        wallets: newUnseenWallets(logFailure),
      }),
  );
  // Payments, lease and profile are looked up inside the factory, so they may be registered after
  // this function has run, as long as they are there at the first read.
  sl.registerLazySingleton(
    walletSeedReaderToken,
    () =>
      new WalletSeedReader({
        files,
        storage,
        session,
        secretReader: sl.get(walletSecretReaderToken),
        verifier: sl.get(tempRestoreVerifierToken),
        lease: sl.get(engineLeaseToken),
        wallets: newUnseenWallets(logFailure),
        profile: sl.get(activeProfileToken),
        payments: sl.get(openPaymentsToken),
      }),
  );
  // The clock is left out here because `newSeedCapture` takes it from the device.
  sl.registerLazySingleton(seedCaptureServiceToken, () =>
    newSeedCapture({
      coverage: sl.get(seedCoverageStoreToken),
      outbox: sl.get(seedOutboxToken),
      registry: sl.get(walletRegistryToken),
    }),
  );
}

/** `folder` is the backup's own, or that of the decoys in it. */
export function newSeedOutbox(folder: string): SeedOutbox {
  const { files } = sl.get(deviceToken);
  // Looks up the OS exclusion when the outbox calls it, not when the outbox is built. It isn't
  // given `folder`: the directory it prepares is the same for an outbox of decoys.
  const prepare = () => prepareCloudBackupDirectory(files, sl.get(osBackupExclusionToken));
  return new SeedOutbox({ files, folder, random: secureRandom, prepare });
}

/** For the wallets of any profile, while the real one is loaded. */
export function newSeedCapture(stores: Omit<CaptureStores, 'clock'>): SeedCaptureService {
  const profile = sl.get(activeProfileToken);
  return new SeedCaptureService({
    ...stores,
    clock: sl.get(deviceToken).clock,
    keysets: sl.get(backupKeysetStoreToken),
    secretReader: sl.get(walletSecretReaderToken),
    seedReader: sl.get(walletSeedReaderToken),
    verifier: sl.get(tempRestoreVerifierToken),
    // Asked anew on each call, since the profile can change during the life of the service. A
    // change under way counts as a decoy: `captureAll` then gives an empty map, and
    // `onWalletReady` does nothing.
    decoyLoaded: () => profile.isDecoy || profile.changing,
  });
}

/**
 * Logs the type of the error and not its message, which may quote a phrase.
 */
function logFailure(failure: string, error: unknown): void {
  AppLogger.w(`SeedReader: ${failure} (${errorType(error)})`);
}
