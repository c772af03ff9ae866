import { chainCapabilities } from '#/config/chain_capabilities';
import { FeatureFlags } from '#/config/feature_flags';
import type { AssetBalance } from '#/core/assets/asset_balance';
import type { AssetVisibilityService } from '#/core/assets/asset_visibility_service';
import type { ConnectivityMonitor } from '#/core/network/connectivity_monitor';
import type { PriceService, UsdPrices } from '#/core/prices/price_service';
import { settlementOf } from '#/core/sync/settlement_of';
import { AppLogger } from '#/core/utils/logger';
import { capabilityOf } from '#/core/wallet/capability_of';
import { SyncedSyncStatus } from '#/core/wallet/sync_status';
import type { GetBalances } from '#/core/wallet_data/get_balances';
import type { GetTransactions } from '#/core/wallet_data/get_transactions';
import { GetTransactionsParams } from '#/core/wallet_data/get_transactions_params';
import type { WalletSnapshotCache } from '#/core/wallet_data/wallet_snapshot_cache';
import type { DeviceClock } from '#/platform/clock/device_clock';
import type { HomeSession } from '../domain/home_session';
import { IncomingPayments } from '../domain/incoming_payments';
import { pendingSince } from '../domain/pending_since';
import { PriceRequests } from '../domain/price_requests';
import { storeAside } from '../domain/store_aside';
import type { HomeScope } from './home_scope';

export interface HomeSources {
  readonly getBalances: Pick<GetBalances, 'call'>;
  readonly getTransactions: Pick<GetTransactions, 'call'>;
  readonly prices: Pick<PriceService, 'usdPrices'>;
  readonly snapshots: WalletSnapshotCache;
  readonly visibility: Pick<AssetVisibilityService, 'reconcileWithBalances'>;
  readonly connectivity: Pick<ConnectivityMonitor, 'isOffline'>;
  readonly clock: DeviceClock;
}

interface HomeNews {
  readonly onPrices: (prices: UsdPrices) => void;
  /** The chain's services disagree for a moment: what they say is worth another look soon. */
  readonly onLag: () => void;
  /** What was read of the history has nothing to show, and there is more: the next look goes on from there. */
  readonly onUnfinished: (pauseMs: number) => void;
}

/** Before the next look at a history that showed nothing yet. It doubles, as nobody knows how much there is. */
const firstPauseMs = 100;
const longestPauseMs = 60_000;

interface ReadOptions {
  /** The wallet has looked at the chain just now because it was told to. Default: false. */
  readonly hasLooked?: boolean;
}

/** Reads all that the home shows of the open wallet, one thing after the other. What can't be read stays as it was. */
export class HomeReads {
  readonly #session: HomeSession;
  readonly #sources: HomeSources;
  readonly #onLag: () => void;
  readonly #onUnfinished: HomeNews['onUnfinished'];
  readonly #prices: PriceRequests;
  readonly #incoming = new IncomingPayments();
  /** In a row, of a history that has more. */
  #emptyReads = 0;

  constructor(session: HomeSession, sources: HomeSources, { onPrices, onLag, onUnfinished }: HomeNews) {
    this.#session = session;
    this.#sources = sources;
    this.#onLag = onLag;
    this.#onUnfinished = onUnfinished;
    this.#prices = new PriceRequests(sources.prices, session, onPrices);
  }

  async run(home: HomeScope, { hasLooked = false }: ReadOptions = {}): Promise<void> {
    await this.#readBalances(home);
    this.#prices.ask([...home.state.balances.values()].map(({ asset }) => asset));
    await this.#readTransfers(home, hasLooked);
    await this.#readStakes(home);
  }

  async #readBalances(home: HomeScope): Promise<void> {
    if (!this.#session.isReadable) {
      return;
    }
    const result = await this.#sources.getBalances.call();
    if (!this.#session.isActive) {
      return;
    }
    if (!result.ok) {
      AppLogger.w(`Home balance refresh failed: ${result.failure.message}`);
      return;
    }
    const balances = result.value;
    const { wallet, walletId } = this.#session;
    const { connectivity, snapshots } = this.#sources;
    if (wallet.hasSyncedThisSession) {
      storeAside(snapshots.saveBalances(walletId, balances));
    }
    // Some wallets say once that they have synced, and go on saying so without a network or a node.
    const isUpToDate = wallet.currentSyncStatus instanceof SyncedSyncStatus && !wallet.isNodeInDoubt.value;
    if (isUpToDate && !connectivity.isOffline) {
      storeAside(snapshots.markSynced(walletId));
    }
    this.#showTokensWithFunds(balances);
    const isEmpty = [...balances.values()].every(({ total }) => total === 0n);
    home.change({
      balances,
      balancesLive: true,
      isUnread: home.state.isUnread && isEmpty && !wallet.hasSyncedThisSession,
    });
  }

  /** Tokens that the user has neither added nor hidden. Those worth next to nothing are mostly advertisements. */
  #showTokensWithFunds(balances: ReadonlyMap<string, AssetBalance>): void {
    if (chainCapabilities[this.#session.wallet.coin.name].contractTokens) {
      const funded = [...balances.values()].filter(
        ({ asset, total }) => total > 0n && total >= asset.dustAtomic,
      );
      storeAside(this.#sources.visibility.reconcileWithBalances(funded.map(({ asset }) => asset.id)));
    }
  }

  async #readTransfers(home: HomeScope, hasLooked: boolean): Promise<void> {
    if (!this.#session.isReadable) {
      return;
    }
    const { wallet, walletId } = this.#session;
    const { snapshots, clock } = this.#sources;
    const isComplete = wallet.hasSyncedThisSession;
    const page = await this.#sources.getTransactions.call(new GetTransactionsParams({ offset: 0 }));
    if (!this.#session.isActive) {
      return;
    }
    if (!page.ok) {
      AppLogger.w(`Home transfer refresh failed: ${page.failure.message}`);
      home.change({ recentTransfersUnavailable: this.#hasRemoteActivity });
      return;
    }
    const { hasOlder, isOutdated = false, transfers } = page.value;
    const recentTransfersSought = hasOlder && transfers.length === 0;
    if (isComplete) {
      storeAside(snapshots.saveTransfers(walletId, transfers));
    }
    const newIncoming = this.#incoming.next(transfers, { isComplete });
    if (newIncoming) {
      await this.#catchBalancesUp(home, hasLooked);
      if (!this.#session.isActive) {
        return;
      }
    }
    const { recentTransfers, recentTransfersSampledAt } = home.state;
    home.change({
      recentTransfers: transfers,
      recentTransfersSampledAt: pendingSince(
        transfers,
        { transfers: recentTransfers, since: recentTransfersSampledAt },
        { walletId, spendableAt: settlementOf(wallet.coin).spendableAt, snapshots, clock },
      ),
      recentTransfersUnavailable: isOutdated,
      recentTransfersSought,
      newIncoming,
    });
    this.#emptyReads = recentTransfersSought ? this.#emptyReads + 1 : 0;
    if (recentTransfersSought) {
      this.#onUnfinished(Math.min(firstPauseMs * 2 ** this.#emptyReads, longestPauseMs));
    }
  }

  /** A service of its own knows the chain's activity, and it can be ahead of the balances or out of reach. */
  get #hasRemoteActivity(): boolean {
    return chainCapabilities[this.#session.wallet.coin.name].balanceCatchUp;
  }

  /** So that a payment is told together with the balance that it makes. */
  async #catchBalancesUp(home: HomeScope, hasLooked: boolean): Promise<void> {
    if (this.#hasRemoteActivity && !hasLooked) {
      await this.#session.syncNow();
    }
    await this.#readBalances(home);
    if (this.#hasRemoteActivity) {
      this.#onLag();
    }
  }

  async #readStakes(home: HomeScope): Promise<void> {
    const { wallet, isReadable } = this.#session;
    const staking = FeatureFlags.nativeStakingFor(wallet.coin) ? capabilityOf(wallet, 'StakingOps') : null;
    if (!staking || !isReadable) {
      return;
    }
    try {
      home.change({ stakedBalance: await staking.stakedBalance() });
    } catch (error) {
      AppLogger.w(`Home staked refresh failed: ${error}`);
    }
  }
}
