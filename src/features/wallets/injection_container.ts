import { appDatabaseToken } from '#/core/database/app_database';
import { nodeSelectionServiceToken } from '#/core/nodes/node_selection_service';
import { activeProfileToken } from '#/core/profile/active_profile';
import { decoyProfilesToken } from '#/core/profile/decoy_profiles';
import { preferencesToken } from '#/core/profile/profile_preferences';
import { profileVaultToken } from '#/core/profile/profile_vault';
import { activeWalletStoreToken } from '#/core/registry/active_wallet_store';
import { WalletDataPurger } from '#/core/registry/wallet_data_purger';
import { walletRegistryToken } from '#/core/registry/wallet_registry';
import { pinHasherToken } from '#/core/security/pin_hasher';
import { secretGeneratorToken } from '#/core/security/secret_generator';
import { failedWalletSwitchesToken } from '#/core/session/failed_wallet_switch';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { secureStorageToken } from '#/core/storage/secure_storage';
import { offlineWalletFactoryToken, walletFactoryToken } from '#/core/wallet/lifecycle_wallet';
import { LazySeedCaptureHook, seedCaptureHookToken } from '#/core/wallet/seed_capture_hook';
import { engineGateToken } from '#/core/wallet/zano/engine_gate_token';
import { walletConnectionsToken } from '#/core/wallet_connect/wallet_connections';
import { deviceToken } from '#/platform/device';
import { sl, type Token, token } from '#/toolkit/locator';
import { OnboardingRepositoryImpl } from './data/onboarding_repository_impl';
import { CreateWallet, createWalletToken } from './domain/create_wallet';
import { DeleteWallet, deleteWalletToken } from './domain/delete_wallet';
import { detachedWalletRestorerToken } from './domain/detached_wallet_restorer';
import { engineLeaseToken } from './domain/engine_lease';
import { ListWallets, listWalletsToken } from './domain/list_wallets';
import { MarkBackupConfirmed, markBackupConfirmedToken } from './domain/mark_backup_confirmed';
import { type OnboardingRepository, onboardingRepositoryToken } from './domain/onboarding_repository';
import { RenameWallet, renameWalletToken } from './domain/rename_wallet';
import { RestoreWallet, restoreWalletToken } from './domain/restore_wallet';
import { SwitchActiveWallet, switchActiveWalletToken } from './domain/switch_active_wallet';
import { WalletSwitchController, walletSwitchControllerToken } from './domain/wallet_switch_controller';
import { WalletsBloc, walletsBlocToken } from './presentation/wallets_bloc';

const repositoryImplToken = token<OnboardingRepositoryImpl>('OnboardingRepositoryImpl');

export function initWalletServices(): void {
  sl.registerLazySingleton(repositoryImplToken, createRepository);
  sl.registerLazySingleton(onboardingRepositoryToken, () => sl.get(repositoryImplToken));
  sl.registerLazySingleton(engineLeaseToken, () => sl.get(repositoryImplToken));
  sl.registerLazySingleton(detachedWalletRestorerToken, () => sl.get(repositoryImplToken));
  registerUseCase(createWalletToken, CreateWallet);
  registerUseCase(markBackupConfirmedToken, MarkBackupConfirmed);
  registerUseCase(switchActiveWalletToken, SwitchActiveWallet);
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
  registerUseCase(renameWalletToken, RenameWallet);
  registerUseCase(listWalletsToken, ListWallets);
  registerUseCase(restoreWalletToken, RestoreWallet);
  sl.registerFactory(
    walletsBlocToken,
    (coin) =>
      new WalletsBloc(coin, {
        listWallets: sl.get(listWalletsToken),
        switchActiveWallet: sl.get(switchActiveWalletToken),
        switchController: sl.get(walletSwitchControllerToken),
        deleteWallet: sl.get(deleteWalletToken),
        activeWallet: sl.get(activeWalletStoreToken),
      }),
  );
}

function registerUseCase<T>(
  token: Token<T>,
  UseCase: new (repository: OnboardingRepository) => NoInfer<T>,
): void {
  sl.registerLazySingleton(token, () => new UseCase(sl.get(onboardingRepositoryToken)));
}

/** Services that not every build or profile has are looked up when they are needed. */
function createRepository(): OnboardingRepositoryImpl {
  return new OnboardingRepositoryImpl({
    walletFactory: sl.get(walletFactoryToken),
    offlineWalletFactory: sl.get(offlineWalletFactoryToken),
    files: sl.get(deviceToken).files,
    storage: sl.get(secureStorageToken),
    session: sl.get(walletSessionManagerToken),
    pinHasher: sl.get(pinHasherToken),
    secrets: sl.get(secretGeneratorToken),
    registry: sl.get(walletRegistryToken),
    activeWallet: sl.get(activeWalletStoreToken),
    nodes: sl.get(nodeSelectionServiceToken),
    purger: new WalletDataPurger(sl.get(preferencesToken), sl.get(appDatabaseToken), [forgetConnections]),
    seedCapture: new LazySeedCaptureHook(() => sl.get(seedCaptureHookToken)),
    engineIdle: async () => sl.peek(engineGateToken)?.whenEngineIdle(),
    ensureDummySlots: () => sl.get(profileVaultToken).ensureDummySlots(),
    profileId: () => sl.get(activeProfileToken).id,
    deleteAllDecoys: async () => {
      if (sl.isRegistered(decoyProfilesToken)) {
        await sl.get(decoyProfilesToken).deleteAll();
      }
    },
  });
}

async function forgetConnections(walletId: string): Promise<void> {
  if (sl.isRegistered(walletConnectionsToken)) {
    await sl.get(walletConnectionsToken).forgetWallet(walletId);
  }
}
