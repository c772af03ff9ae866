/*
 * Fills the locator with the services that pages share and with the factories through which they
 * reach the open wallet. `page` runs `initPageServices` before it draws, and the device, the
 * preferences, the session manager and the node selection must be registered by then, because they
 * are looked up at once. Lazy entries look up what they need when somebody first asks for them,
 * while factories do so at each lookup and thus follow the wallet of the moment. The code for
 * local notes, the cloud status and the seed hooks stays behind dynamic imports.
 */
import { initAliasServices } from './core/aliases/init_alias_services';
import { AssetOrderService, assetOrderServiceToken } from './core/assets/asset_order_service';
import { assetRegistryToken } from './core/assets/asset_registry';
import { AssetVisibilityService, assetVisibilityServiceToken } from './core/assets/asset_visibility_service';
import { CoinOrderService, coinOrderServiceToken } from './core/assets/coin_order_service';
import { showsCloud } from './core/backup/transport/shows_cloud';
import { appDatabaseToken } from './core/database/app_database';
import {
  SentRecipientsDataSource,
  sentRecipientsDataSourceToken,
} from './core/database/sent_recipients_data_source';
import { SharedNotesDataSource, sharedNotesDataSourceToken } from './core/database/shared_notes_data_source';
import { TxCacheDataSource, txCacheDataSourceToken } from './core/database/tx_cache_data_source';
import { WalletException } from './core/error/exceptions';
import { SoundService, soundServiceToken } from './core/feedback/sound_service';
import { initImageCache } from './core/images/init_image_cache';
import { initTokenServices } from './core/lifecycle/builders/token_services';
import { initWalletLifecycle } from './core/lifecycle/init_wallet_lifecycle';
import { ConnectivityMonitor, connectivityMonitorToken } from './core/network/connectivity_monitor';
import { nodeSelectionServiceToken } from './core/nodes/node_selection_service';
import { OpenPayments, openPaymentsToken } from './core/payments/open_payments';
import { Payment, paymentToken } from './core/payments/payment';
import { UnfinishedPaymentStore } from './core/payments/unfinished_payment_store';
import { priceServiceToken } from './core/prices/price_service';
import { ZanoExplorerPriceService } from './core/prices/zano_explorer_price_service';
import { activeProfileToken } from './core/profile/active_profile';
import { BiometricPreference, biometricPreferenceToken } from './core/profile/biometric_preference';
import { preferencesToken } from './core/profile/profile_preferences';
import { profileVaultToken } from './core/profile/profile_vault';
import { walletRegistryToken } from './core/registry/wallet_registry';
import { biometricAuthToken } from './core/security/biometric_auth';
import { NodeMonitor, nodeMonitorToken } from './core/session/node_monitor';
import { PendingSendTarget, pendingSendTargetToken } from './core/session/pending_send_target';
import { ScreenSession } from './core/session/screen_session';
import { SessionEngineOps, walletEngineOpsToken } from './core/session/session_engine_ops';
import { sessionWalletId } from './core/session/session_wallet_id';
import { walletSessionManagerToken } from './core/session/wallet_session_manager';
import { initSharedNotes } from './core/shared_notes/init_shared_notes';
import type { LocalNoteSnapshot } from './core/shared_notes/shared_notes_parts';
import { secureStorageToken } from './core/storage/secure_storage';
import { walletBaseToken } from './core/wallet/lifecycle_wallet';
import { seedCaptureHookToken } from './core/wallet/seed_capture_hook';
import { BackupPromptStore, backupPromptStoreToken } from './core/wallet_data/backup_prompt_store';
import { GetBalances, getBalancesToken } from './core/wallet_data/get_balances';
import { GetReceiveAddress, getReceiveAddressToken } from './core/wallet_data/get_receive_address';
import { SeedBackupCheck, seedBackupCheckToken } from './core/wallet_data/seed_backup_check';
import { WalletSnapshotCache, walletSnapshotCacheToken } from './core/wallet_data/wallet_snapshot_cache';
import { initCloudRestore } from './features/restore/init_cloud_restore';
import { deviceToken } from './platform/device';
import { late } from './toolkit/late';
import { sl } from './toolkit/locator';
import { snackBarsToken } from './toolkit/overlays/snack_bars';

export { OfflineGate } from './features/home/presentation/offline/offline_gate';

/** What pages of several features look up. It is loaded with the first page, not with the lock screen. */
export function initPageServices(): void {
  const device = sl.get(deviceToken);
  const preferences = sl.get(preferencesToken);
  initOpenWallet();
  // By `registerOnce`, so that a feature which needs the same function can name it too without
  // registering its services twice.
  sl.registerOnce(initImageCache);
  sl.registerLazySingleton(
    walletSnapshotCacheToken,
    () => new WalletSnapshotCache(preferences, device.clock),
  );
  // The database is looked up inside the builder, so registering this and the next two data
  // sources doesn't ask for it yet.
  sl.registerLazySingleton(txCacheDataSourceToken, () => new TxCacheDataSource(sl.get(appDatabaseToken)));
  sl.registerLazySingleton(
    sentRecipientsDataSourceToken,
    () => new SentRecipientsDataSource(sl.get(appDatabaseToken)),
  );
  sl.registerLazySingleton(
    sharedNotesDataSourceToken,
    () => new SharedNotesDataSource(sl.get(appDatabaseToken)),
  );
  // Made here and not at the first lookup, because the check below has to be under way before the
  // page is drawn. Nothing waits for its answer.
  const connectivity = new ConnectivityMonitor(device.connectivity);
  sl.registerSingleton(connectivityMonitorToken, connectivity);
  void connectivity.recheck(); // So that a home without a network says so in its first frame.
  // It counts from the wallet's beginning, whenever somebody first asks.
  sl.registerSingleton(
    nodeMonitorToken,
    new NodeMonitor(sl.get(walletSessionManagerToken), sl.get(nodeSelectionServiceToken)),
  );
  sl.registerLazySingleton(pendingSendTargetToken, () => new PendingSendTarget());
  sl.registerLazySingleton(soundServiceToken, () => new SoundService(device.audio));
  sl.registerLazySingleton(assetVisibilityServiceToken, () => new AssetVisibilityService(preferences));
  sl.registerLazySingleton(assetOrderServiceToken, () => new AssetOrderService(preferences));
  sl.registerLazySingleton(coinOrderServiceToken, () => new CoinOrderService(preferences));
  sl.registerOnce(initTokenServices);
  sl.registerLazySingleton(priceServiceToken, () => new ZanoExplorerPriceService(device.http, device.clock));
  sl.registerLazySingleton(backupPromptStoreToken, () => new BackupPromptStore(preferences, device.clock));
  // A factory, so that `showsCloud()` is asked anew at each lookup. Where it says no, the check
  // gets null in place of a way to read the cloud's status.
  sl.registerFactory(
    seedBackupCheckToken,
    () => new SeedBackupCheck(sl.get(walletRegistryToken), showsCloud() ? readCloudStatus : null),
  );
  sl.registerLazySingleton(
    biometricPreferenceToken,
    () =>
      new BiometricPreference(
        sl.get(biometricAuthToken),
        sl.get(secureStorageToken),
        sl.get(profileVaultToken),
      ),
  );
  // This call and the next three are plain ones, so they would run again if this function did.
  // That `page` passes it to `registerOnce` keeps them to a single run.
  initAliasServices(device, preferences);
  // Notes are handed over as a function, so their storage is loaded when the shared notes first
  // ask for a wallet's rows.
  initSharedNotes(device, preferences, loadLocalNotes);
  initWalletLifecycle();
  initCloudRestore();
  sl.registerSingleton(seedCaptureHookToken, {
    onWalletReady: late(() => import('./core/backup/seeds/capture_new_wallet')),
    onWalletDeleted: late(() => import('./core/backup/seeds/keep_swaps_of_deleted')),
  });
}

/**
 * It may stand below the function that uses it: the factory reads it at a lookup, when the whole
 * module has been evaluated.
 */
const readCloudStatus = late(() => import('./core/backup/read_cloud_status'));

/**
 * Reads one wallet's notes for the shared notes. It works without any page of notes having been
 * opened, as it loads and registers their services itself.
 */
async function loadLocalNotes(walletId: string): Promise<LocalNoteSnapshot[]> {
  const [{ initNoteServices }, { notesLocalDataSourceToken }] = await Promise.all([
    import('./core/notes/init_note_services'),
    import('./core/notes/notes_local_data_source'),
  ]);
  // Has to come before the lookup in the next line, which needs the note services. If a page has
  // registered them by the same function, this does nothing.
  sl.registerOnce(initNoteServices);
  const notes = await sl.get(notesLocalDataSourceToken).allRowsForWallet(walletId);
  // Passes on just these three fields, with the date as milliseconds since 1970: one second after
  // midnight UTC on 1 January 1970 becomes 1000.
  return notes.map(({ txId, note, updatedAt }) => ({ txId, note, updatedAt: updatedAt.getTime() }));
}

/**
 * Registers what depends on the open wallet. The closures hold the session manager and not a
 * wallet, so when wallet A gives way to wallet B, the next lookup gives B. An object made earlier
 * was still handed A, so look these up again after a change.
 */
function initOpenWallet(): void {
  const session = sl.get(walletSessionManagerToken);
  // Throws instead of giving null, so that code which needs a wallet stops at the lookup.
  // `GetReceiveAddress` and `GetBalances` below fail in the same way without a session.
  sl.registerFactory(walletBaseToken, () => {
    if (!session.wallet) {
      throw new WalletException('No active wallet session');
    }
    return session.wallet;
  });
  // Can be a singleton because it is given the session: a wallet passed here would tie it to the
  // one open at the first lookup.
  sl.registerLazySingleton(walletEngineOpsToken, () => new SessionEngineOps(session));
  // A single collection for all payments made by the factory below; it is also registered, so that
  // others can look at the same one.
  const openPayments = new OpenPayments();
  sl.registerSingleton(openPaymentsToken, openPayments);
  // Each lookup makes a new payment, and the caller gets what `openPayments.add` returns. The
  // default for `screen` is evaluated only when none is passed, and it needs an open wallet at
  // that moment. A caller that brings its own `ScreenSession` stays with the wallet which that one
  // was made for.
  sl.registerFactory(
    paymentToken,
    (screen = new ScreenSession(sessionWalletId(session), sl.get(walletBaseToken), session)) =>
      openPayments.add(
        new Payment(screen, {
          lifecycle: sl.get(deviceToken).lifecycle,
          profile: sl.get(activeProfileToken),
          snackBars: sl.get(snackBarsToken),
          unfinished: new UnfinishedPaymentStore(sl.get(preferencesToken)),
        }),
      ),
  );
  // A singleton would go on giving the address of the wallet that was open at the first lookup.
  sl.registerFactory(getReceiveAddressToken, () => new GetReceiveAddress(sl.get(walletBaseToken)));
  sl.registerFactory(
    getBalancesToken,
    () => new GetBalances(sl.get(walletBaseToken), sl.get(assetRegistryToken)),
  );
}
