import type { WalletLife } from './wallet_life';
import type { WalletWorker } from './wallet_worker';

/** Which node the engine talks to. */
export class NodeLink {
  readonly #worker: WalletWorker;
  readonly #life: WalletLife;
  readonly #configuredUrl: string;
  #boundUrl: string | null = null;
  #generation = 0;
  /** The latest bind, while it runs. */
  #binding: Promise<boolean> | null = null;

  constructor(worker: WalletWorker, life: WalletLife, configuredUrl: string) {
    this.#worker = worker;
    this.#life = life;
    this.#configuredUrl = configuredUrl;
  }

  get isBound(): boolean {
    return this.#boundUrl !== null;
  }

  get url(): string {
    return this.#boundUrl ?? this.#configuredUrl;
  }

  /** Rises with each `bind`, and with nothing else: what was asked before belongs to another node. */
  get generation(): number {
    return this.#generation;
  }

  get isBinding(): boolean {
    return this.#binding !== null;
  }

  /** Resolves when no bind runs. */
  async settled(): Promise<void> {
    while (this.#binding) {
      await this.#binding.catch(() => {}); // Whoever asked for it is told.
    }
  }

  /** False: a later one, or the end of the wallet, has overtaken it. */
  async bind(url: string): Promise<boolean> {
    this.#generation += 1;
    const binding = this.#take(url);
    this.#binding = binding;
    try {
      return await binding;
    } finally {
      if (this.#binding === binding) {
        this.#binding = null;
      }
    }
  }

  /** Sets a sync that got stuck on its way again, there or at the same node. Polls go on meanwhile. */
  async restartAt(url: string): Promise<void> {
    await this.#take(url);
    await this.#worker.runWallet();
  }

  async #take(url: string): Promise<boolean> {
    const generation = this.#generation;
    await this.#worker.resetConnectionUrl(url);
    if (this.#life.isClosed || generation !== this.#generation) {
      return false;
    }
    this.#boundUrl = url;
    return true;
  }
}
