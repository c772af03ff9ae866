/*
 * Registers how the bloc of a coin's wallet list is made. The other services are looked up when
 * the factory runs, not here, so they have to be registered before the first bloc is requested but
 * not before this call. Every run builds a new bloc.
 */
import { listWalletsToken } from '#/core/lifecycle/list_wallets';
import { deleteWalletToken } from '#/core/lifecycle/remove/delete_wallet';
import { switchActiveWalletToken } from '#/core/lifecycle/switch/switch_active_wallet';
import { walletSwitchControllerToken } from '#/core/lifecycle/switch/wallet_switch_controller';
import { activeWalletStoreToken } from '#/core/registry/active_wallet_store';
import { sl } from '#/toolkit/locator';
import { WalletsBloc, walletsBlocToken } from './presentation/wallets_bloc';

export function initWalletsDependencies(): void {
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
