/*
 * Registers what the duress pages are made of: the cubits for set-up and management, and the bloc
 * that reveals a decoy's phrase. The services beneath are registered first, and the factories look
 * them up only when a page asks for its cubit. Both cubits share the same two questions, about the
 * kind of biometrics and the backup's provider.
 */
import readCloudStatus from '#/core/backup/read_cloud_status';
import { cloudBackupServiceToken } from '#/core/backup/sync/cloud_backup_service_token';
import { activeProfileToken } from '#/core/profile/active_profile';
import { profileVaultToken } from '#/core/profile/profile_vault';
import { biometricAuthToken } from '#/core/security/biometric_auth';
import { CheckSeedReauthOptions } from '#/core/seed_access/check_seed_reauth_options';
import { FetchSeed } from '#/core/seed_access/fetch_seed';
import { ReauthenticateForSeed } from '#/core/seed_access/reauthenticate_for_seed';
import { verifyLoadedPin } from '#/core/seed_access/verify_loaded_pin';
import { ViewSeedRepositoryImpl } from '#/core/seed_access/view_seed_repository_impl';
import { tellOwner } from '#/core/session/tell_owner';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { secureStorageToken } from '#/core/storage/secure_storage';
import { ViewSeedBloc } from '#/features/seed_view/presentation/view_seed_bloc';
import { sl } from '#/toolkit/locator';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { DecoySeedRevealSource } from './data/decoy_seed_reveal_source';
import { decoyBackupGatewayToken } from './domain/decoy_backup_gateway';
import { duressServiceToken } from './domain/duress_service';
import { initDuressService } from './init_duress_service';
import { decoySeedBlocToken } from './presentation/manage/decoy_seed_bloc_token';
import { DuressManageCubit, duressManageCubitToken } from './presentation/manage/duress_manage_cubit';
import { DuressSetupCubit, duressSetupCubitToken } from './presentation/setup/duress_setup_cubit';

export function initDuressDependencies(): void {
  // Others may have registered the services already, when they asked about decoys before a page
  // was opened. `registerOnce` with the same function keeps that from happening twice.
  sl.registerOnce(initDuressService);
  // Passed on as a function, like the provider below, so the answer is fetched when a cubit wants
  // it and not at registration.
  const biometricKind = () => sl.get(biometricAuthToken).kind();
  const backupProvider = async () => (await readCloudStatus()).provider;
  sl.registerFactory(
    duressSetupCubitToken,
    (mode) =>
      new DuressSetupCubit(mode, {
        duress: sl.get(duressServiceToken),
        biometricKind,
        backupProvider,
        tellWhoLeft: tellOwner({
          profile: sl.get(activeProfileToken),
          session: sl.get(walletSessionManagerToken),
          // Finds the snack bars when there is a message, not when the cubit is made.
          show: (message) => sl.get(snackBarsToken).show(message),
        }),
      }),
  );
  sl.registerFactory(
    duressManageCubitToken,
    () =>
      new DuressManageCubit({
        duress: sl.get(duressServiceToken),
        biometricKind,
        backupProvider,
        backup: sl.isRegistered(decoyBackupGatewayToken) ? sl.get(decoyBackupGatewayToken) : null,
        // Gives back what `listen` returns, so the cubit can end the subscription, or null where
        // no backup service is to be had.
        followBackup: (onNews) => sl.peek(cloudBackupServiceToken)?.outcomes.listen(onNews) ?? null,
      }),
  );
  // The token is asked with a wallet's id, and the bloc made for it reveals that decoy only.
  sl.registerFactory(decoySeedBlocToken, createDecoySeedBloc);
}

/** It reports no phrase as shown: that would count as a backup of the open wallet. */
function createDecoySeedBloc(walletId: string): ViewSeedBloc {
  // The three steps below share this repository. Only the source of the phrase belongs to the
  // duress mode; the PIN and biometrics are checked with the same vault and storage as the rest of
  // the app.
  const repository = new ViewSeedRepositoryImpl({
    storage: sl.get(secureStorageToken),
    biometricAuth: sl.get(biometricAuthToken),
    source: new DecoySeedRevealSource(sl.get(duressServiceToken)),
    vault: sl.get(profileVaultToken),
    verifyPin: verifyLoadedPin,
  });
  return new ViewSeedBloc({
    walletId,
    checkOptions: new CheckSeedReauthOptions(repository),
    reauthenticate: new ReauthenticateForSeed(repository),
    fetchSeed: new FetchSeed(repository),
  });
}
