import type { CoinType } from '#/core/coins/coin_type';
import { walletRegistryToken } from '#/core/registry/wallet_registry';
import { pinHasherToken } from '#/core/security/pin_hasher';
import { secureStorageToken } from '#/core/storage/secure_storage';
import { createWalletToken } from '#/features/wallets/domain/create_wallet';
import { newWalletIdentity } from '#/features/wallets/domain/new_wallet_identity';
import { restoreWalletToken } from '#/features/wallets/domain/restore_wallet';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { CreateWalletBloc, createWalletBlocToken } from './presentation/create_wallet_bloc';
import { RestoreWalletBloc, restoreWalletBlocToken } from './presentation/restore_wallet_bloc';

export function initOnboardingDependencies(): void {
  sl.registerFactory(
    createWalletBlocToken,
    (coin) =>
      new CreateWalletBloc({
        createWallet: sl.get(createWalletToken),
        identity: identityFor(coin),
        hasAppPin,
        pinHasher: sl.get(pinHasherToken),
      }),
  );
  sl.registerFactory(
    restoreWalletBlocToken,
    (coin) =>
      new RestoreWalletBloc({
        restoreWallet: sl.get(restoreWalletToken),
        identity: identityFor(coin),
        hasAppPin,
      }),
  );
}

const identityFor = (coin: CoinType) =>
  newWalletIdentity(coin, sl.get(walletRegistryToken), sl.get(deviceToken).clock);
const hasAppPin = () => sl.get(secureStorageToken).hasPin('primary');
