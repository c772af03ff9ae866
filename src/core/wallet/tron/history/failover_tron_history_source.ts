import { tronGridUrl } from '#/config/deployment';
import type { DeviceClock } from '#/platform/clock/device_clock';
import type { HttpClientFactory } from '#/platform/http/http_client';
import { RestingServices } from '../../../network/resting_services';
import { AppLogger } from '../../../utils/logger';
import { TronGridHistorySource } from './tron_grid_history_source';
import type { TronHistorySource } from './tron_history_records';
import { TronProxyHistorySource } from './tron_proxy_history_source';

const restMs = 120_000;

/** Asks the first source that is not resting. The last one is asked always, and its failure is the caller's. */
export class FailoverTronHistorySource implements TronHistorySource {
  readonly #sources: readonly TronHistorySource[];
  readonly #last: TronHistorySource;
  readonly #resting: RestingServices<TronHistorySource>;

  constructor(clock: DeviceClock, sources: readonly TronHistorySource[], last: TronHistorySource) {
    this.#sources = sources;
    this.#last = last;
    this.#resting = new RestingServices(clock, restMs);
  }

  static forNetwork(
    { clock, http }: { readonly clock: DeviceClock; readonly http: HttpClientFactory },
    apiKey: string,
    proxyBase: string,
  ): FailoverTronHistorySource {
    const tronGrid = new TronGridHistorySource({ clock, http, url: tronGridUrl, apiKey });
    return new FailoverTronHistorySource(clock, [new TronProxyHistorySource(http, proxyBase)], tronGrid);
  }

  transactions(address: string, cursor: string | null = null) {
    return this.#read((source) => source.transactions(address, cursor));
  }

  tokenTransfers(address: string, cursor: string | null = null) {
    return this.#read((source) => source.tokenTransfers(address, cursor));
  }

  async #read<Page>(ask: (source: TronHistorySource) => Promise<Page>): Promise<Page> {
    for (const source of this.#sources) {
      if (this.#resting.has(source)) {
        continue;
      }
      try {
        return await ask(source);
      } catch (error) {
        this.#resting.add(source);
        AppLogger.w(`TRON history: ${source} failed, skipping it for ${restMs / 60_000} min: ${error}`);
      }
    }
    return ask(this.#last);
  }
}
