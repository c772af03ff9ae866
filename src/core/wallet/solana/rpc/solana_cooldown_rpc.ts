import type { DeviceClock } from '#/platform/clock/device_clock';
import { nodeHost } from '../../../nodes/node_host';
import { AppLogger } from '../../../utils/logger';
import { type SolanaCall, type SolanaRpc, SolanaTransportException } from './solana_rpc';

const cooldownMinutes = 2;

/** A service that is left alone for a while when it can't be reached. Whoever uses it asks `coolingDown` first. */
export class SolanaCooldownRpc implements SolanaRpc {
  readonly #inner: SolanaRpc;
  readonly #clock: DeviceClock;
  #until = Number.NEGATIVE_INFINITY;

  constructor(inner: SolanaRpc, clock: DeviceClock) {
    this.#inner = inner;
    this.#clock = clock;
  }

  get url(): string {
    return this.#inner.url;
  }

  get coolingDown(): boolean {
    return this.#clock.elapsed() < this.#until;
  }

  request(method: string, params?: readonly unknown[]): Promise<unknown> {
    return this.#noted(this.#inner.request(method, params));
  }

  batch(calls: readonly SolanaCall[]): Promise<readonly unknown[]> {
    return this.#noted(this.#inner.batch(calls));
  }

  close(): void {
    this.#inner.close();
  }

  async #noted<T>(answer: Promise<T>): Promise<T> {
    try {
      return await answer;
    } catch (error) {
      if (error instanceof SolanaTransportException) {
        this.#until = this.#clock.elapsed() + cooldownMinutes * 60_000;
        AppLogger.w(`Solana: ${nodeHost(this.url)} failed, skipping it for ${cooldownMinutes} min: ${error}`);
      }
      throw error;
    }
  }
}
