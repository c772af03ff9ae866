/*
 * Gathers what the open wallet, the asset settings and the user report into one state for the home
 * screen. Each source only adds an event, and the handlers change the state through a scope made
 * from their emitter. Load, refresh, resync and resume go through one `HomeTurns`, whose `read`
 * callback runs the general reads, then the pools, and then stores the offers. Timers and handlers
 * that want fresh data add a refresh event rather than read for themselves.
 */
import type { AssetOrderService } from '#/core/assets/asset_order_service';
import type { AssetVisibilityService } from '#/core/assets/asset_visibility_service';
import type { Payment } from '#/core/payments/payment';
import type { UsdPrices } from '#/core/prices/price_service';
import type { WalletRegistry } from '#/core/registry/wallet_registry';
import { SessionBloc } from '#/core/session/session_bloc';
import { SyncEtaEstimator } from '#/core/sync/sync_eta_estimator';
import { EngineStoppedSyncStatus, SyncedSyncStatus, type SyncStatus } from '#/core/wallet/sync_status';
import type { ShieldNudgeStore } from '#/core/wallet_data/shield_nudge_store';
import type { Emitter } from '#/toolkit/bloc';
import type { Cancel } from '#/toolkit/cancel';
import { token } from '#/toolkit/locator';
import { startTimer } from '#/toolkit/timers';
import { Value } from '#/toolkit/value';
import type { HomeSession } from '../domain/home_session';
import type { ReopenWallet } from '../domain/reopen_wallet';
import { storeAside } from '../domain/store_aside';
import { HomePools } from './home_pools';
import { HomeReads, type HomeSources } from './home_reads';
import type { HomeScope } from './home_scope';
import { HomeTurns } from './home_turns';
import {
  WalletHomeAssetOrderChanged,
  WalletHomeAssetsReordered,
  WalletHomeEnabledAssetsChanged,
  type WalletHomeEvent,
  WalletHomeLoadRequested,
  WalletHomeMigrationStepRequested,
  WalletHomePoolNoticeShown,
  WalletHomeRefreshed,
  WalletHomeResumed,
  WalletHomeResyncRequested,
  WalletHomeShieldCancelled,
  WalletHomeShieldConfirmed,
  WalletHomeShieldRequested,
  WalletHomeShieldSnoozed,
  WalletHomeSyncStatusChanged,
} from './wallet_home_event';
import type { WalletHomeState } from './wallet_home_state';

/**
 * The wait between a reported lag and the refresh that looks at the chain first. Another report
 * within it starts the wait again.
 */
const catchUpMs = 5_000;

/**
 * Prices arrive through a callback, which has no emitter; as an event they get one. It stays out
 * of `WalletHomeEvent` because no view sends it.
 */
class WalletHomePricesResolved extends Value<{ prices: UsdPrices }> {}

/**
 * `HomeSources` adds what `HomeReads` needs, so the whole object is passed on to it. `clock` and
 * `snapshots` come from there too.
 */
interface WalletHomeParts extends HomeSources {
  readonly session: HomeSession;
  /**
   * Discarded in `release`, so it must belong to this bloc alone.
   */
  readonly payment: Payment;
  readonly openingState: WalletHomeState;
  readonly reopenWallet: Pick<ReopenWallet, 'call'>;
  readonly visibility: AssetVisibilityService;
  readonly assetOrder: AssetOrderService;
  readonly registry: Pick<WalletRegistry, 'clearRestorePending'>;
  readonly shieldNudges: ShieldNudgeStore;
}

/**
 * The open wallet, as its home screen shows it. It belongs to one session: a page makes it inside of an
 * `ActiveSessionScope` and tells it to begin.
 *
 *     const home = useBloc(
 *       () => sl.get(walletHomeBlocToken, walletId),
 *       (home) => home.add(new WalletHomeLoadRequested()),
 *     );
 *     const assets = useBlocState(home, ({ whitelistedAssets }) => whitelistedAssets);
 *     return <AssetCard balances={assets} onReorder={(order) => home.add(new WalletHomeAssetsReordered({ order }))} />;
 *
 * As here, views get plain values and callbacks. Only a sheet that follows the wallet while it is open is handed the
 * state holder itself. What happens once (a payment came, a shield is to be confirmed, a notice) is for
 * `useBlocListener`. What a wallet shows while it still opens: `openingStateToken`.
 */
export class WalletHomeBloc extends SessionBloc<WalletHomeEvent | WalletHomePricesResolved, WalletHomeState> {
  readonly #parts: WalletHomeParts;
  readonly #estimator: SyncEtaEstimator;
  readonly #turns: HomeTurns;
  readonly #pools: HomePools;
  /**
   * Does nothing at first, so that it can be called without asking whether a timer was ever
   * started.
   */
  #cancelCatchUp: Cancel = () => {};

  constructor(parts: WalletHomeParts) {
    super(parts.openingState, parts.session);
    const { assetOrder, clock, payment, reopenWallet, session, shieldNudges, visibility } = parts;
    this.#parts = parts;
    this.#estimator = new SyncEtaEstimator(clock);
    const pools = new HomePools(session, shieldNudges, payment);
    const reads = new HomeReads(session, parts, {
      onPrices: (prices) => this.add(new WalletHomePricesResolved({ prices })),
      onLag: () => this.#refreshSoon({ syncFirst: true }, catchUpMs),
      onUnfinished: (pauseMs) => this.#refreshSoon({ syncFirst: false }, pauseMs),
    });
    this.#pools = pools;
    this.#turns = new HomeTurns({
      session,
      reopenWallet,
      // The order matters: the offers are taken from the state as both reads leave it. If either
      // read throws, nothing is stored.
      read: async (home, options) => {
        await reads.run(home, options);
        await pools.read(home);
        this.#rememberOffers();
      },
      onDue: () => this.add(new WalletHomeRefreshed({ syncFirst: false })),
    });
    // Before the subscriptions below, so that a source which reports as soon as it is listened to
    // finds its handler registered.
    this.#listenToEvents();
    this.keep(
      session.wallet.syncStatus.listen((status) => this.add(new WalletHomeSyncStatusChanged({ status }))),
      visibility
        .watchEnabled()
        .listen((enabledAssetIds) => this.add(new WalletHomeEnabledAssetsChanged({ enabledAssetIds }))),
      assetOrder
        .watchOrder(session.walletId)
        .listen((order) => this.add(new WalletHomeAssetOrderChanged({ order }))),
    );
  }

  protected release(): void {
    this.#turns.close();
    this.#parts.payment.discard();
    // A refresh that is still waiting would otherwise be added after the release.
    this.#cancelCatchUp();
  }

  #listenToEvents(): void {
    const { assetOrder, session } = this.#parts;
    const turns = this.#turns;
    const pools = this.#pools;
    const home = (emit: Emitter<WalletHomeState>) => this.lend(emit);

    this.on(WalletHomeLoadRequested, (_, emit) => turns.take('load', home(emit)));
    this.on(WalletHomeRefreshed, ({ syncFirst: looksFirst }, emit) =>
      turns.take('refresh', home(emit), { looksFirst }),
    );
    this.on(WalletHomeResyncRequested, (_, emit) => turns.take('resync', home(emit)));
    this.on(WalletHomeResumed, (_, emit) => turns.take('resume', home(emit)));
    this.on(WalletHomePricesResolved, ({ prices }, emit) => {
      // Merges into a new map, where a new price wins and an id missing from the answer keeps its
      // old one: {a: 1, b: 2} with {b: 3} gives {a: 1, b: 3}.
      home(emit).change({ usdPrices: new Map([...this.state.usdPrices, ...prices]) });
      // Only what has just come is handed to the store, not the merged map; an empty answer has
      // nothing to add.
      if (prices.size > 0) {
        storeAside(this.#parts.snapshots.savePrices(session.walletId, prices));
      }
    });
    this.on(WalletHomeSyncStatusChanged, ({ status }, emit) => this.#followSync(status, home(emit)));

    this.on(WalletHomeEnabledAssetsChanged, ({ enabledAssetIds }, emit) => {
      // Taken before the change: afterwards the state holds the new ids, and none would look
      // added.
      const { balances, balancesLive, enabledAssetIds: before } = this.state;
      home(emit).change({ enabledAssetIds });
      // Someone has just added a token, and comes back to see it.
      if (balancesLive && [...enabledAssetIds].some((id) => !before.has(id) && !balances.has(id))) {
        // From {a} to {a, b} with a balance for a alone, b is new and unread, so a refresh
        // follows. Switching a token off, or on when its balance is already here, needs none,
        // because the list is derived from the balances.
        this.add(new WalletHomeRefreshed({ syncFirst: false }));
      }
    });
    this.on(WalletHomeAssetOrderChanged, ({ order }, emit) => home(emit).change({ assetOrder: order }));
    this.on(WalletHomeAssetsReordered, ({ order }, emit) => {
      // Shown before it is stored, so that the list doesn't wait for the write.
      home(emit).change({ assetOrder: order });
      storeAside(assetOrder.setOrder(session.walletId, order));
    });

    this.on(WalletHomeShieldRequested, (_, emit) => pools.stageShield(home(emit)));
    this.on(WalletHomeShieldConfirmed, async (_, emit) => {
      // Awaited, so that the refresh doesn't read the balances from before the shield.
      await pools.sendShield(home(emit));
      // Also after a failure: it may have left all the same.
      this.add(new WalletHomeRefreshed({ syncFirst: false }));
    });
    this.on(WalletHomeShieldCancelled, (_, emit) => pools.cancelShield(home(emit)));
    this.on(WalletHomeShieldSnoozed, (_, emit) => pools.snoozeShield(home(emit)));
    this.on(WalletHomeMigrationStepRequested, (_, emit) => pools.runMigrationStep(home(emit)));
    this.on(WalletHomePoolNoticeShown, (_, emit) => home(emit).change({ poolNotice: null }));
  }

  /** So that the home of the next time begins with the same cards. */
  #rememberOffers(): void {
    const { session, snapshots } = this.#parts;
    const { balancesLive, migration, offersMigration, offersShield, shieldableBalance, stakedBalance } =
      this.state;
    // The reads took time, and the session may have ended meanwhile. Balances that are still those
    // of last time give nothing new to remember.
    if (session.isActive && balancesLive) {
      // An offer that isn't made is stored as null: 5 shieldable with a minimum of 10 gives null,
      // and so does a snoozed offer. The stake is stored as it is.
      const offers = {
        stakedBalance,
        shieldableBalance: offersShield ? shieldableBalance : null,
        migration: offersMigration ? migration : null,
      };
      storeAside(snapshots.saveOffers(session.walletId, offers));
    }
  }

  #followSync(status: SyncStatus, home: HomeScope): void {
    const { registry, session } = this.#parts;
    const { wallet, walletId } = session;
    const isSynced = status instanceof SyncedSyncStatus;
    // Must be worked out before `home.change` replaces the previous status. It is true only for
    // the step into synced, not for one synced report after another.
    const hasBecomeSynced = isSynced && !(this.state.syncStatus instanceof SyncedSyncStatus);
    const hasNews = isSynced && status.hasNews;
    const { eta, blocksPerSec, displayProgress, elapsed } = this.#estimator.addSample(status);
    // What a first scan reports without its stages are no blocks.
    const hasSpeed = !wallet.isRestoreScanActive || status.detail !== null;
    home.change({
      syncStatus: status,
      syncEta: eta,
      syncBlocksPerSec: hasSpeed ? blocksPerSec : null,
      syncDisplayProgress: displayProgress,
      syncElapsed: elapsed,
    });
    // A synced report while the restore scan is active leaves the mark alone. Outside of a scan,
    // each synced report clears it, not just the first.
    if (isSynced && !wallet.isRestoreScanActive) {
      storeAside(registry.clearRestorePending(walletId));
    }
    // A refresh only reads, while a load also opens the wallet, which a stopped engine or a screen
    // in error needs. The load comes first in the choice, so one report never adds both.
    if (status instanceof EngineStoppedSyncStatus || (hasBecomeSynced && this.state.status === 'error')) {
      this.add(new WalletHomeLoadRequested());
    } else if (hasBecomeSynced || hasNews) {
      this.add(new WalletHomeRefreshed({ syncFirst: false }));
    }
  }

  /** Once, however many payments have come meanwhile. */
  #refreshSoon(how: { readonly syncFirst: boolean }, pauseMs: number): void {
    // Both kinds of refresh share this one timer, and the last request counts, with its own pause
    // and `syncFirst`. A lag at 0 s and another at 3 s give a single refresh at 8 s.
    this.#cancelCatchUp();
    this.#cancelCatchUp = startTimer(pauseMs, () => this.add(new WalletHomeRefreshed(how)));
  }
}

/** For the wallet with this id, which is the open one. */
export const walletHomeBlocToken = token<WalletHomeBloc, string>('WalletHomeBloc');
