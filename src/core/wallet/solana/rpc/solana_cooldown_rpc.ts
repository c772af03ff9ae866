import type { DeviceClock } from '#/platform/clock/device_clock';
import { RestingServices } from '../../../network/resting_services';
import { nodeHost } from '../../../nodes/node_host';
import { AppLogger } from '../../../utils/logger';
import { type SolanaCall, type SolanaRpc, SolanaTransportException } from './solana_rpc';

const cooldownMinutes = 2;

/** A service that is left alone for a while when it can't be reached. Whoever uses it asks `coolingDown` first. */
export class SolanaCooldownRpc implements SolanaRpc {
  readonly #inner: SolanaRpc;
  readonly #resting: RestingServices<SolanaRpc>;

  constructor(inner: SolanaRpc, clock: DeviceClock) {
    this.#inner = inner;
    this.#resting = new RestingServices(clock, cooldownMinutes * 60_000);
  }

  get url(): string {
    return this.#inner.url;
  }

  get coolingDown(): boolean {
    return this.#resting.has(this.#inner);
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
        this.#resting.add(this.#inner);
        AppLogger.w(`Solana: ${nodeHost(this.url)} failed, skipping it for ${cooldownMinutes} min: ${error}`);
      }
      throw error;
    }
  }
}
