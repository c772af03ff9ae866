/*
 * Builds a home for tests: the app's services, repository and session manager over fakes of the
 * clock, network, preferences and wallet. Everything outside `open` exists once for each call of
 * `newHome`, so what one bloc stores is there for the next. `open` adds a session, a payment and a
 * bloc on top. The fakes are returned as well, so that a test can set their answers and count the
 * calls.
 */
import { AssetOrderService } from '#/core/assets/asset_order_service';
import { AssetRegistry } from '#/core/assets/asset_registry';
import { AssetVisibilityService } from '#/core/assets/asset_visibility_service';
import type { CoinType } from '#/core/coins/coin_type';
import { ok, type Result } from '#/core/error/result';
import { ConnectivityMonitor } from '#/core/network/connectivity_monitor';
import { newPayment } from '#/core/payments/testing/new_payment';
import type { UsdPrices } from '#/core/prices/price_service';
import { WalletRegistry } from '#/core/registry/wallet_registry';
import { SessionEngineOps } from '#/core/session/session_engine_ops';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { FakeLifecycleWallet, type WalletCall } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { GetBalances } from '#/core/wallet_data/get_balances';
import { GetTransactions } from '#/core/wallet_data/get_transactions';
import { HistoryRepositoryImpl } from '#/core/wallet_data/history_repository_impl';
import { ShieldNudgeStore } from '#/core/wallet_data/shield_nudge_store';
import { WalletSnapshotCache } from '#/core/wallet_data/wallet_snapshot_cache';
import { FakeClock } from '#/platform/clock/fake_clock';
import { FakeConnectivity } from '#/platform/connectivity/fake_connectivity';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { HomeSession } from '../domain/home_session';
import { ReopenWallet } from '../domain/reopen_wallet';
import { openingState } from '../presentation/opening_state';
import { WalletHomeBloc } from '../presentation/wallet_home_bloc';

const walletId = 'wallet';

/**
 * An open wallet of the coin over a device in memory, and the state holders of its home: each `open` gives another one,
 * as the app does after its start.
 */
export function newHome(coin: CoinType) {
  // One clock and one set of preferences serve all the services, so that their times and stored
  // values agree.
  const [clock, network, preferences] = [new FakeClock(), new FakeConnectivity(), new FakePreferences()];
  const connectivity = new ConnectivityMonitor(network);
  const sessions = new WalletSessionManager();
  const wallet = FakeLifecycleWallet.opened(coin);
  // Begun once and not in `open`, so that several blocs share the same running session.
  sessions.begin(walletId, wallet);

  const snapshots = new WalletSnapshotCache(preferences, clock);
  const assetRegistry = new AssetRegistry(preferences);
  const visibility = new AssetVisibilityService(preferences);
  const assetOrder = new AssetOrderService(preferences);
  const registry = new WalletRegistry(preferences);
  const prices = {
    usd: new Map<string, number>(),
    /** The ids of each request. */
    asked: [] as string[][],
    // Answers with all of `usd`, whatever ids are asked for. The copy keeps later changes to `usd`
    // out of a state that already holds the answer.
    usdPrices: async (assets: readonly { readonly id: string }[]): Promise<UsdPrices> => {
      prices.asked.push(assets.map(({ id }) => id));
      return new Map(prices.usd);
    },
    cachedUsdPrices: (): UsdPrices => new Map(),
  };
  const reopening = {
    count: 0,
    result: ok() as Result<void>,
    // `result` is looked up at each call, so a test can replace it to make the next reopening
    // fail.
    reopen: async () => {
      reopening.count += 1;
      return reopening.result;
    },
  };
  const history = new HistoryRepositoryImpl({
    engine: new SessionEngineOps(sessions),
    cache: { upsertTransfers: async () => {} },
    session: sessions,
    clock,
  });
  const reopenWallet = new ReopenWallet(reopening, clock);

  const open = () => {
    // Worked out anew each time, so a second `open` starts from what is stored by then.
    const opening = openingState(
      { assetOrder, assetRegistry, prices, snapshots, visibility },
      { walletId, coin },
    );
    const session = new HomeSession(walletId, wallet, sessions);
    // The bloc has loaded nothing yet: a test adds the load event itself. Its state starts with
    // the wallet's present sync status, so a wallet that is synced already doesn't count as having
    // just become so.
    return new WalletHomeBloc({
      session,
      payment: newPayment(sessions, { preferences, session }),
      openingState: opening.copyWith({ syncStatus: wallet.currentSyncStatus }),
      getBalances: new GetBalances(wallet, assetRegistry),
      getTransactions: new GetTransactions(history),
      shieldNudges: new ShieldNudgeStore(preferences, clock),
      assetOrder,
      clock,
      connectivity,
      prices,
      registry,
      reopenWallet,
      snapshots,
      visibility,
    });
  };
  /** How often the wallet was asked for each of these. */
  const counts = (...names: WalletCall[]) =>
    names.map((name) => wallet.calls.filter(([called]) => called === name).length);
  // These are the objects the bloc works with, not copies: changing `prices.usd` after `open`
  // still takes effect.
  return {
    assetOrder,
    clock,
    counts,
    open,
    preferences,
    prices,
    registry,
    reopening,
    sessions,
    snapshots,
    network,
    visibility,
    wallet,
    walletId,
  };
}
