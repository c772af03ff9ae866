import { withTimeLimit } from '#/toolkit/timers';
import { WalletClosedException } from '../../error/exceptions';
import { AppLogger } from '../../utils/logger';
import { guarded } from '../engine/guarded';
import { RunningCalls } from '../engine/running_calls';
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
  #isClosed = false;

  constructor(engines: MoneroEngines) {
    this.#engines = engines;
  }

  get isOpen(): boolean {
    return this.#wallet !== null && !this.#wallet.api.hasEnded;
  }

  /** `open` makes or opens the wallet and gives its handle. When it fails, nothing of it stays in the engine. */
  enter(label: string, path: string, open: (api: MoneroApi) => Promise<number>): Promise<void> {
    return guarded(`Monero ${label}`, async () => {
      const api = await this.#engines.start(path);
      this.#opening = api;
      try {
        this.#ensureNotClosed();
        const handle = await open(api);
        this.#ensureNotClosed();
        this.#wallet = { api, handle };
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
    return guarded(`Monero ${label}`, async () => {
      if (!this.#wallet) {
        throw new WalletClosedException('Monero wallet operation attempted before open()');
      }
      const { api, handle } = this.#wallet;
      return this.#running.track(work(api, handle));
    });
  }

  /** Returns after a while even when the engine still writes. */
  async close(): Promise<void> {
    this.#isClosed = true;
    const wallet = this.isOpen ? this.#wallet : null;
    this.#wallet = null;
    if (wallet) {
      await withTimeLimit(tearDown(wallet, this.#running), closeLimitMs, () =>
        AppLogger.w(`Monero close takes more than ${closeLimitMs / 1000}s; it goes on in the background`),
      );
    } else {
      await this.#opening?.stop();
    }
  }

  #ensureNotClosed(): void {
    if (this.#isClosed) {
      throw new WalletClosedException('The Monero wallet was closed before it was open');
    }
  }
}
