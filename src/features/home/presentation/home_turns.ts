import { type Failure, WalletFailure } from '#/core/error/failures';
import { AppLogger } from '#/core/utils/logger';
import { capabilityOf } from '#/core/wallet/capability_of';
import { EngineStoppedSyncStatus, SyncedSyncStatus } from '#/core/wallet/sync_status';
import { WalletMessages } from '#/l10n/wallet_messages';
import type { Cancel } from '#/toolkit/cancel';
import { startPeriodicTimer } from '#/toolkit/timers';
import type { HomeSession } from '../domain/home_session';
import type { ReopenWallet } from '../domain/reopen_wallet';
import type { HomeScope } from './home_scope';

const autoRefreshMs = 15_000;

/** "resync": the user has pulled the screen down. "resume": the app is in front again, or the device online. */
export type HomeTurn = 'load' | 'refresh' | 'resync' | 'resume';

interface TurnOptions {
  /** The wallet looks at the chain before it is read. Default: false. */
  readonly looksFirst?: boolean;
}

interface HomeTurnsParts {
  readonly session: HomeSession;
  readonly reopenWallet: Pick<ReopenWallet, 'call'>;
  readonly read: (home: HomeScope, options?: { readonly hasLooked: boolean }) => Promise<void>;
  /** It is time for a refresh. */
  readonly onDue: () => void;
}

/**
 * Whoever reads the open wallet for its home takes turns: engines answer one question at a time. What is asked for again
 * while it waits runs once.
 */
export class HomeTurns {
  readonly #parts: HomeTurnsParts;
  readonly #waiting = new Set<HomeTurn>();
  #isRunning = false;
  /** The refresh that waits begins with a look at the chain. */
  #looksFirst = false;
  #cancelAutoRefresh: Cancel = () => {};

  constructor(parts: HomeTurnsParts) {
    this.#parts = parts;
  }

  /** The caller that finds nothing running waits for all turns, also for those that come meanwhile. */
  async take(turn: HomeTurn, home: HomeScope, { looksFirst = false }: TurnOptions = {}): Promise<void> {
    this.#waiting.add(turn);
    this.#looksFirst ||= looksFirst;
    if (this.#isRunning) {
      return;
    }
    this.#isRunning = true;
    for (const next of this.#waiting) {
      this.#waiting.delete(next);
      if (this.#parts.session.isActive) {
        await this.#run(next, home);
      }
    }
    this.#isRunning = false;
  }

  close(): void {
    this.#cancelAutoRefresh();
  }

  async #run(turn: HomeTurn, home: HomeScope): Promise<void> {
    try {
      await {
        load: () => this.#load(home),
        refresh: () => this.#refresh(home),
        resync: () => this.#resync(home),
        resume: () => this.#resume(home),
      }[turn]();
    } catch (error) {
      AppLogger.w(`Home: ${turn} failed: ${error}`);
    }
    home.change({ isReconnecting: false, isRefreshing: false });
  }

  /** Nothing else ends an error, as nothing else starts both the sync and the refreshes. */
  async #load(home: HomeScope): Promise<void> {
    const isRetry = home.state.status === 'error';
    home.change({ status: 'loaded' });
    const failure = await this.#open(isRetry);
    if (failure) {
      home.change({ status: 'error', failure, errorMessage: WalletMessages.notOpened });
      return;
    }
    this.#startAutoRefresh();
    await this.#read(home);
  }

  async #open(isRetry: boolean): Promise<Failure | null> {
    const { reopenWallet, session } = this.#parts;
    const { wallet, walletId } = session;
    if (wallet.currentSyncStatus instanceof EngineStoppedSyncStatus) {
      const result = await reopenWallet.call(walletId, { byUser: isRetry });
      return result.ok ? null : result.failure;
    }
    try {
      await wallet.open();
      await session.ensureSyncing();
      return null;
    } catch (error) {
      AppLogger.e('Home: the wallet did not open', error);
      return new WalletFailure('Failed to open wallet');
    }
  }

  async #refresh(home: HomeScope): Promise<void> {
    const { session } = this.#parts;
    const hasLooked = this.#looksFirst;
    this.#looksFirst = false;
    if (home.state.status === 'error' || !session.isReadable) {
      return;
    }
    if (hasLooked) {
      await session.syncNow();
    }
    await this.#read(home, { hasLooked });
  }

  async #resync(home: HomeScope): Promise<void> {
    const { session } = this.#parts;
    home.change({ isRefreshing: true });
    if (home.state.status === 'error') {
      await this.#load(home);
      return;
    }
    await session.ensureSyncing();
    const { wallet } = session;
    const hasLooked =
      wallet.currentSyncStatus instanceof SyncedSyncStatus && capabilityOf(wallet, 'SyncNowOps') !== null;
    if (hasLooked) {
      await session.syncNow();
    }
    this.#startAutoRefresh();
    await this.#read(home, { hasLooked });
  }

  async #resume(home: HomeScope): Promise<void> {
    if (home.state.status === 'error') {
      return;
    }
    home.change({ isReconnecting: true });
    await this.#parts.session.ensureSyncing();
    this.#startAutoRefresh();
    await this.#read(home);
  }

  /** All news until now are in it, so a refresh that waits because of them is not needed. */
  async #read(home: HomeScope, options?: { readonly hasLooked: boolean }): Promise<void> {
    if (!this.#looksFirst) {
      this.#waiting.delete('refresh');
    }
    await this.#parts.read(home, options);
  }

  /** From now on, so that none comes right after what has just been read. */
  #startAutoRefresh(): void {
    const { onDue, session } = this.#parts;
    this.#cancelAutoRefresh();
    if (session.isActive) {
      this.#cancelAutoRefresh = startPeriodicTimer(autoRefreshMs, () =>
        session.isActive ? onDue() : this.#cancelAutoRefresh(),
      );
    }
  }
}
