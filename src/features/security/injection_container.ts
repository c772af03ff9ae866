/*
 * Tells the locator how to build the security settings bloc. The dependencies are looked up inside
 * the factory closure, so they must be registered by the time it runs. The token ties this
 * registration to the page that asks for the bloc.
 */
import { biometricPreferenceToken } from '#/core/profile/biometric_preference';
import { profileVaultToken } from '#/core/profile/profile_vault';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { secureStorageToken } from '#/core/storage/secure_storage';
import { storageLossesToken } from '#/core/storage/storage_losses';
import { sl } from '#/toolkit/locator';
import { SecuritySettingsBloc, securitySettingsBlocToken } from './presentation/security_settings_bloc';

export function initSecurityDependencies(): void {
  sl.registerFactory(
    securitySettingsBlocToken,
    () =>
      new SecuritySettingsBloc({
        biometrics: sl.get(biometricPreferenceToken),
        storage: sl.get(secureStorageToken),
        session: sl.get(walletSessionManagerToken),
        vault: sl.get(profileVaultToken),
        losses: sl.get(storageLossesToken),
      }),
  );
}
