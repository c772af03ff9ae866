/*
 * Registers the repository that adds, opens, switches and removes wallets, and the use cases that
 * stand in front of it. Everything is registered lazily: nothing is built until a token is first
 * asked for, so the order of these calls among themselves doesn't matter, but the services they
 * look up must be registered by then. Screens go through a use case to the repository, which gets
 * its collaborators in `createRepository`.
 */
import { deviceToken } from '#/platform/device';
import { sl, type Token, token } from '#/toolkit/locator';
import { appDatabaseToken } from '../database/app_database';
import { nodeSelectionServiceToken } from '../nodes/node_selection_service';
import { activeProfileToken } from '../profile/active_profile';
import { clearWebDataToken } from '../profile/clear_profile_web_data';
import { decoyProfilesToken } from '../profile/decoy_profiles';
import { preferencesToken } from '../profile/profile_preferences';
import { profileVaultToken } from '../profile/profile_vault';
import { activeWalletStoreToken } from '../registry/active_wallet_store';
import { WalletDataPurger } from '../registry/wallet_data_purger';
import { walletRegistryToken } from '../registry/wallet_registry';
import { pinHasherToken } from '../security/pin_hasher';
import { secretGeneratorToken } from '../security/secret_generator';
import { failedWalletSwitchesToken } from '../session/failed_wallet_switch';
import { walletSessionManagerToken } from '../session/wallet_session_manager';
import { secureStorageToken } from '../storage/secure_storage';
import { offlineWalletFactoryToken, walletFactoryToken } from '../wallet/lifecycle_wallet';
import { seedCaptureHookToken } from '../wallet/seed_capture_hook';
import { engineGateToken } from '../wallet/zano/engine_gate_token';
import { WalletConnectService, walletConnectServiceToken } from '../wallet_connect/wallet_connect_service';
import { CreateWallet, createWalletToken } from './add/create_wallet';
import { detachedWalletRestorerToken } from './add/detached_wallet_restorer';
import { RestoreWallet, restoreWalletToken } from './add/restore_wallet';
import { engineLeaseToken } from './lend/engine_lease';
import { ListWallets, listWalletsToken } from './list_wallets';
import { MarkBackupConfirmed, markBackupConfirmedToken } from './mark_backup_confirmed';
import { type OnboardingRepository, onboardingRepositoryToken } from './onboarding_repository';
import { OnboardingRepositoryImpl } from './onboarding_repository_impl';
import { DeleteWallet, deleteWalletToken } from './remove/delete_wallet';
import { RenameWallet, renameWalletToken } from './rename_wallet';
import { SwitchActiveWallet, switchActiveWalletToken } from './switch/switch_active_wallet';
import { WalletSwitchController, walletSwitchControllerToken } from './switch/wallet_switch_controller';

/**
 * Kept private to this module: others reach the object through the three tokens below, each of
 * which shows one side of it.
 */
const repositoryImplToken = token<OnboardingRepositoryImpl>('OnboardingRepositoryImpl');

/** Adding, opening, switching and removing wallets. */
export function initWalletLifecycle(): void {
  // The next three registrations resolve to this one instance. With an instance for each token, a
  // loan of the engines taken through `engineLeaseToken` would be unknown to the repository that
  // opens and deletes wallets.
  sl.registerLazySingleton(repositoryImplToken, createRepository);
  sl.registerLazySingleton(onboardingRepositoryToken, () => sl.get(repositoryImplToken));
  sl.registerLazySingleton(engineLeaseToken, () => sl.get(repositoryImplToken));
  sl.registerLazySingleton(detachedWalletRestorerToken, () => sl.get(repositoryImplToken));
  registerUseCase(createWalletToken, CreateWallet);
  registerUseCase(markBackupConfirmedToken, MarkBackupConfirmed);
  registerUseCase(switchActiveWalletToken, SwitchActiveWallet);
  // Needs more than the repository, so `registerUseCase` can't make it.
  sl.registerLazySingleton(
    walletSwitchControllerToken,
    () =>
      new WalletSwitchController({
        switchActiveWallet: sl.get(switchActiveWalletToken),
        session: sl.get(walletSessionManagerToken),
        registry: sl.get(walletRegistryToken),
        failures: sl.get(failedWalletSwitchesToken),
      }),
  );
  registerUseCase(deleteWalletToken, DeleteWallet);
  sl.registerLazySingleton(
    walletConnectServiceToken,
    () =>
      new WalletConnectService({
        preferences: sl.get(preferencesToken),
        // Both answers are functions, so they follow the registry and the active profile as they
        // are at the call, not as they were when the service was made.
        hasWallets: () => sl.get(walletRegistryToken).all.length > 0,
        isDecoy: () => sl.get(activeProfileToken).isDecoy,
      }),
  );
  registerUseCase(renameWalletToken, RenameWallet);
  registerUseCase(listWalletsToken, ListWallets);
  registerUseCase(restoreWalletToken, RestoreWallet);
}

/**
 * `NoInfer` makes the token alone decide `T`. A class that doesn't fit its token, such as
 * `CreateWallet` under `listWalletsToken`, is then a compile error.
 */
function registerUseCase<T>(
  token: Token<T>,
  UseCase: new (repository: OnboardingRepository) => NoInfer<T>,
): void {
  sl.registerLazySingleton(token, () => new UseCase(sl.get(onboardingRepositoryToken)));
}

/** Services that not every build or profile has are looked up when they are needed. */
function createRepository(): OnboardingRepositoryImpl {
  // What is fetched directly here has to be registered before the repository is first asked for.
  // What stands in an arrow function is looked up at each call.
  return new OnboardingRepositoryImpl({
    walletFactory: sl.get(walletFactoryToken),
    offlineWalletFactory: sl.get(offlineWalletFactoryToken),
    files: sl.get(deviceToken).files,
    storage: sl.get(secureStorageToken),
    session: sl.get(walletSessionManagerToken),
    pinHasher: sl.get(pinHasherToken),
    secrets: sl.get(secretGeneratorToken),
    preferences: sl.get(preferencesToken),
    registry: sl.get(walletRegistryToken),
    activeWallet: sl.get(activeWalletStoreToken),
    nodes: sl.get(nodeSelectionServiceToken),
    purger: new WalletDataPurger(sl.get(preferencesToken), sl.get(appDatabaseToken), [
      forgetConnections,
      (walletId) => sl.get(seedCaptureHookToken).onWalletDeleted(walletId),
    ]),
    seedCapture: sl.get(seedCaptureHookToken),
    // The gate is registered only when the Zano code is loaded. `peek` allows for its absence, and
    // the promise then resolves at once, as there is no Zano engine to wait for.
    engineIdle: async () => sl.peek(engineGateToken)?.whenEngineIdle(),
    ensureDummySlots: () => sl.get(profileVaultToken).ensureDummySlots(),
    // Asked anew each time, so that the repository doesn't hold on to the id of an earlier
    // profile.
    profileId: () => sl.get(activeProfileToken).id,
    renameDecoysOf: (...renamed) => sl.get(decoyProfilesToken).renameDecoysOf(...renamed),
    deleteAllDecoys: () => sl.get(decoyProfilesToken).deleteAll(),
    clearWebData: sl.get(clearWebDataToken),
  });
}

/**
 * The purger runs this for a wallet whose data goes. The lookup waits until then, so that making
 * the repository doesn't also make the WalletConnect service.
 */
function forgetConnections(walletId: string): Promise<void> {
  return sl.get(walletConnectServiceToken).forgetWallet(walletId);
}
