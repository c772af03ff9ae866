/*
 * Registers what the home screen needs and wires its bloc together. Services are fetched from the
 * locator inside the factories, so they are looked up when a home is made and not while
 * registering. Each home gets a new session and bloc around the open wallet, whereas the object
 * that reopens wallets is shared by them all.
 */
import { assetOrderServiceToken } from '#/core/assets/asset_order_service';
import { assetRegistryToken } from '#/core/assets/asset_registry';
import { assetVisibilityServiceToken } from '#/core/assets/asset_visibility_service';
import { walletSwitchControllerToken } from '#/core/lifecycle/switch/wallet_switch_controller';
import { connectivityMonitorToken } from '#/core/network/connectivity_monitor';
import { paymentToken } from '#/core/payments/payment';
import { priceServiceToken } from '#/core/prices/price_service';
import { preferencesToken } from '#/core/profile/profile_preferences';
import { walletRegistryToken } from '#/core/registry/wallet_registry';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { walletBaseToken } from '#/core/wallet/lifecycle_wallet';
import { getBalancesToken } from '#/core/wallet_data/get_balances';
import { getTransactionsToken } from '#/core/wallet_data/get_transactions';
import { initTransactions } from '#/core/wallet_data/init_transactions';
import { ShieldNudgeStore } from '#/core/wallet_data/shield_nudge_store';
import { walletSnapshotCacheToken } from '#/core/wallet_data/wallet_snapshot_cache';
import { initAliasDependencies } from '#/features/aliases/injection_container';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { HomeSession } from './domain/home_session';
import { ReopenWallet, reopenWalletToken } from './domain/reopen_wallet';
import { openingState, openingStateToken } from './presentation/opening_state';
import { WalletHomeBloc, walletHomeBlocToken } from './presentation/wallet_home_bloc';

export function initHomeDependencies(): void {
  // Through `registerOnce`, so that another feature that needs the same set-up doesn't register it
  // a second time.
  sl.registerOnce(initTransactions);
  sl.registerOnce(initAliasDependencies);
  // Must be a singleton: it remembers when it last reopened a wallet, and that has to outlive the
  // session it replaces. With one for each home, an engine that keeps stopping would be reopened
  // over and over.
  sl.registerLazySingleton(
    reopenWalletToken,
    () => new ReopenWallet(sl.get(walletSwitchControllerToken), sl.get(deviceToken).clock),
  );
  // A factory, so each opening computes its state from what the services hold by then.
  sl.registerFactory(openingStateToken, (wallet) =>
    openingState(
      {
        assetOrder: sl.get(assetOrderServiceToken),
        assetRegistry: sl.get(assetRegistryToken),
        prices: sl.get(priceServiceToken),
        snapshots: sl.get(walletSnapshotCacheToken),
        visibility: sl.get(assetVisibilityServiceToken),
      },
      wallet,
    ),
  );
  sl.registerFactory(walletHomeBlocToken, createHome);
}

/**
 * The wallet comes from the locator and isn't looked up by `walletId`, so the id passed in has to
 * be that of the open wallet.
 */
function createHome(walletId: string): WalletHomeBloc {
  const wallet = sl.get(walletBaseToken);
  // Read at this moment and laid over the opening state below, so the home starts with the status
  // the wallet has now.
  const { coin, currentSyncStatus: syncStatus } = wallet;
  const { clock } = sl.get(deviceToken);
  // Payment and bloc share this one session, so both stop being active together.
  const session = new HomeSession(walletId, wallet, sl.get(walletSessionManagerToken));
  return new WalletHomeBloc({
    session,
    payment: sl.get(paymentToken, session),
    openingState: sl.get(openingStateToken, { walletId, coin }).copyWith({ syncStatus }),
    getBalances: sl.get(getBalancesToken),
    getTransactions: sl.get(getTransactionsToken),
    prices: sl.get(priceServiceToken),
    snapshots: sl.get(walletSnapshotCacheToken),
    visibility: sl.get(assetVisibilityServiceToken),
    assetOrder: sl.get(assetOrderServiceToken),
    registry: sl.get(walletRegistryToken),
    reopenWallet: sl.get(reopenWalletToken),
    connectivity: sl.get(connectivityMonitorToken),
    shieldNudges: new ShieldNudgeStore(sl.get(preferencesToken), clock),
    clock,
  });
}
