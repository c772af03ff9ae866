/*
 * Tells the locator how to build the blocs that create and restore a wallet. Both are registered
 * as factories that take the coin, and each run of a factory works out an identity for that coin.
 */
import type { CoinType } from '#/core/coins/coin_type';
import { createWalletToken } from '#/core/lifecycle/add/create_wallet';
import { newWalletIdentity } from '#/core/lifecycle/add/new_wallet_identity';
import { restoreWalletToken } from '#/core/lifecycle/add/restore_wallet';
import { walletRegistryToken } from '#/core/registry/wallet_registry';
import { pinHasherToken } from '#/core/security/pin_hasher';
import { secureStorageToken } from '#/core/storage/secure_storage';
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

/**
 * The registry and the clock are looked up at each call, so an identity reflects them as they are
 * when its bloc is built.
 */
const identityFor = (coin: CoinType) =>
  newWalletIdentity(coin, sl.get(walletRegistryToken), sl.get(deviceToken).clock);
/**
 * Handed over as a function, so storage is asked when the bloc calls it, not when the bloc is
 * built.
 */
const hasAppPin = () => sl.get(secureStorageToken).hasPin('primary');
