import { EngineStoppedException } from '#/core/wallet/engine/engine_stopped_exception';
import { RunningCalls } from '#/core/wallet/engine/running_calls';
import { withTimeLimit } from '#/toolkit/timers';
import { AppException, WalletClosedException, WalletException } from '../../error/exceptions';
import { AppLogger } from '../../utils/logger';
import type { MoneroApi } from './monero_api';
import type { MoneroEngines } from './monero_engines';
import { type OpenWallet, tearDown } from './tear_down';

const closeLimitMs = 5_000;

/** One wallet's place in its engine, from the start of the engine to its end. */
export class EngineWallet {
  readonly #engines: MoneroEngines;
  readonly #running = new RunningCalls();
  #wallet: OpenWallet | null = null;
  #opening: MoneroApi | null = null;
  #hasStopped = false;
  #isClosed = false;

  constructor(engines: MoneroEngines) {
    this.#engines = engines;
  }

  get isOpen(): boolean {
    return this.#wallet !== null;
  }

  /** `open` makes or opens the wallet and gives its handle. When it fails, nothing of it stays in the engine. */
  enter(label: string, path: string, open: (api: MoneroApi) => Promise<number>): Promise<void> {
    return guarded(label, async () => {
      const api = await this.#engines.start(path);
      this.#opening = api;
      try {
        this.#ensureNotClosed();
        const handle = await open(api);
        this.#ensureNotClosed();
        this.#keep({ api, handle });
      } catch (error) {
        await api.stop();
        throw error;
      } finally {
        this.#opening = null;
      }
    });
  }

  /** Runs work on the open wallet, which is not closed before that has ended. */
  use<T>(label: string, work: (api: MoneroApi, wallet: number) => Promise<T>): Promise<T> {
    return guarded(label, async () => {
      const { api, handle } = this.#require();
      return this.#running.track(work(api, handle));
    });
  }

  /** Returns after a while even when the engine still writes. */
  async close(): Promise<void> {
    this.#isClosed = true;
    const wallet = this.#wallet;
    this.#wallet = null;
    if (wallet) {
      await withTimeLimit(tearDown(wallet, this.#running), closeLimitMs, () =>
        AppLogger.w(`Monero close takes more than ${closeLimitMs / 1000}s; it goes on in the background`),
      );
    } else {
      await this.#opening?.stop();
    }
  }

  #keep(wallet: OpenWallet): void {
    this.#wallet = wallet;
    this.#hasStopped = false;
    void wallet.api.ended.then(() => {
      if (this.#wallet === wallet) {
        this.#wallet = null;
        this.#hasStopped = true;
      }
    });
  }

  #require(): OpenWallet {
    if (this.#wallet) {
      return this.#wallet;
    }
    throw this.#hasStopped && !this.#isClosed
      ? new EngineStoppedException('The wallet engine has stopped; the wallet must be opened again')
      : new WalletClosedException('Monero wallet operation attempted before open()');
  }

  #ensureNotClosed(): void {
    if (this.#isClosed) {
      throw new WalletClosedException('The Monero wallet was closed before it was open');
    }
  }
}

async function guarded<T>(label: string, body: () => Promise<T>): Promise<T> {
  try {
    return await body();
  } catch (error) {
    throw error instanceof AppException ? error : new WalletException(`Monero ${label} failed: ${error}`);
  }
}
