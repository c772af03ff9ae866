import type { WalletLife } from './wallet_life';
import type { WalletWorker } from './wallet_worker';

/** Which node the engine talks to. */
export class NodeLink {
  readonly #worker: WalletWorker;
  readonly #life: WalletLife;
  readonly #configuredAddress: string;
  #boundAddress: string | null = null;
  #generation = 0;
  #isBinding = false;

  constructor(worker: WalletWorker, life: WalletLife, configuredAddress: string) {
    this.#worker = worker;
    this.#life = life;
    this.#configuredAddress = configuredAddress;
  }

  get isBound(): boolean {
    return this.#boundAddress !== null;
  }

  get address(): string {
    return this.#boundAddress ?? this.#configuredAddress;
  }

  /** Rises with each `bind`, and with nothing else: what was asked before belongs to another node. */
  get generation(): number {
    return this.#generation;
  }

  get isBinding(): boolean {
    return this.#isBinding;
  }

  /** False: a later one, or the end of the wallet, has overtaken it. */
  async bind(address: string): Promise<boolean> {
    this.#generation += 1;
    const generation = this.#generation;
    this.#isBinding = true;
    try {
      return await this.#take(address);
    } finally {
      if (generation === this.#generation) {
        this.#isBinding = false;
      }
    }
  }

  /** Sets a sync that got stuck on its way again, there or at the same node. Polls go on meanwhile. */
  async restartAt(address: string): Promise<void> {
    await this.#take(address);
    await this.#worker.runWallet();
  }

  async #take(address: string): Promise<boolean> {
    const generation = this.#generation;
    await this.#worker.resetConnectionUrl(address);
    if (this.#life.isClosed || generation !== this.#generation) {
      return false;
    }
    this.#boundAddress = address;
    return true;
  }
}
