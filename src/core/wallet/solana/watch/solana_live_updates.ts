import type { Cancel } from '#/toolkit/cancel';
import { startTimer } from '#/toolkit/timers';
import { AppLogger } from '../../../utils/logger';
import type { SolanaAccountWatch, SolanaWatchConnector } from './solana_account_watch';

const retryDelaysMs = [5_000, 30_000, 120_000, 300_000] as const;

interface SolanaLiveUpdatesParts {
  readonly connect: SolanaWatchConnector;
  readonly nodeUrl: () => string;
  /** The accounts to watch now. */
  readonly addresses: () => Promise<readonly string[]>;
  readonly onChange: () => void;
}

interface OpenWatch {
  readonly watch: SolanaAccountWatch;
  readonly addresses: readonly string[];
  readonly cancel: Cancel;
}

/** Keeps a watch on the wallet's accounts open while it syncs, and connects anew, ever more seldom, when that ends. */
export class SolanaLiveUpdates {
  readonly #parts: SolanaLiveUpdatesParts;
  /** Rises whenever a connection that is being made is no longer wanted. */
  #generation = 0;
  #isRunning = false;
  #isConnecting = false;
  #open: OpenWatch | null = null;
  #retries = 0;
  #cancelRetry: Cancel = () => {};

  constructor(parts: SolanaLiveUpdatesParts) {
    this.#parts = parts;
  }

  start(): void {
    this.#isRunning = true;
    void this.#connect();
  }

  stop(): void {
    this.#isRunning = false;
    this.#drop();
  }

  /** The node is another one. */
  restart(): void {
    this.#drop();
    if (this.#isRunning) {
      void this.#connect();
    }
  }

  /** Watches other accounts where they have changed. */
  async refresh(): Promise<void> {
    const open = this.#open;
    if (!open) {
      return;
    }
    const addresses = await this.#parts.addresses();
    const isSame =
      addresses.length === open.addresses.length &&
      addresses.every((address, place) => address === open.addresses[place]);
    if (!isSame && open === this.#open) {
      this.restart();
    }
  }

  async #connect(): Promise<void> {
    if (!this.#isRunning || this.#isConnecting || this.#open) {
      return;
    }
    this.#isConnecting = true;
    this.#cancelRetry();
    const generation = this.#generation;
    const { connect, nodeUrl } = this.#parts;
    try {
      const addresses = await this.#parts.addresses();
      const watch = await connect(nodeUrl(), addresses);
      if (generation === this.#generation) {
        this.#follow(watch, addresses);
      } else {
        void watch.close();
      }
    } catch (error) {
      AppLogger.d(`Solana live updates unavailable: ${error}`);
      if (generation === this.#generation) {
        this.#retryLater();
      }
    }
    this.#isConnecting = false;
    if (generation !== this.#generation) {
      void this.#connect();
    }
  }

  #follow(watch: SolanaAccountWatch, addresses: readonly string[]): void {
    const cancel = watch.changes.listen(
      () => {
        // A server that lets in anybody and tells nothing is no reason to hurry the next time.
        this.#retries = 0;
        this.#parts.onChange();
      },
      () => {
        this.#open = null;
        this.#retryLater();
      },
    );
    this.#open = { watch, addresses, cancel };
  }

  #retryLater(): void {
    const delayMs = retryDelaysMs[Math.min(this.#retries, retryDelaysMs.length - 1)] ?? 0;
    this.#retries += 1;
    this.#cancelRetry();
    this.#cancelRetry = startTimer(delayMs, () => void this.#connect());
  }

  #drop(): void {
    this.#generation += 1;
    this.#cancelRetry();
    const open = this.#open;
    this.#open = null;
    open?.cancel();
    void open?.watch.close();
  }
}
