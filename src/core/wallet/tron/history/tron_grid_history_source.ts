import type { DeviceClock } from '#/platform/clock/device_clock';
import { type HttpClient, type HttpClientFactory, HttpFailure } from '#/platform/http/http_client';
import { nodeHost } from '../../../nodes/node_host';
import type { FeedPage } from '../../history/feed_buffer';
import { TronGridKey } from '../tron_grid_key';
import { parseTronTokenTransfers, parseTronTransactions, type TronPageParser } from './parse_tron_history';
import type { TronHistorySource } from './tron_history_records';
import { TronHistoryUnavailableException } from './tron_history_unavailable_exception';
import { tronHistoryPageSize } from './tron_proxy_history_source';

const usualPauseSeconds = 5;
const longestPauseSeconds = 60;

interface TronGridParts {
  readonly http: HttpClientFactory;
  readonly clock: DeviceClock;
  readonly url: string;
  readonly apiKey: string;
}

/** TronGrid's account API. When it wants a pause, it isn't asked during that. */
export class TronGridHistorySource implements TronHistorySource {
  readonly #clock: DeviceClock;
  readonly #http: HttpClient;
  readonly #baseUrl: string;
  readonly #key: TronGridKey;
  /** By the clock that only grows. */
  #suspendedUntil = Number.NEGATIVE_INFINITY;

  constructor({ apiKey, clock, http, url }: TronGridParts) {
    this.#clock = clock;
    this.#http = http({ connectTimeout: 8_000, receiveTimeout: 15_000 });
    this.#baseUrl = url.replace(/\/$/, '');
    this.#key = new TronGridKey(apiKey, url);
  }

  transactions(address: string, cursor: string | null = null) {
    return this.#page(`/v1/accounts/${address}/transactions`, cursor, parseTronTransactions);
  }

  tokenTransfers(address: string, cursor: string | null = null) {
    return this.#page(`/v1/accounts/${address}/transactions/trc20`, cursor, parseTronTokenTransfers);
  }

  toString(): string {
    return `TronGrid (${nodeHost(this.#baseUrl)})`;
  }

  async #page<Record>(
    path: string,
    fingerprint: string | null,
    parse: TronPageParser<Record>,
  ): Promise<FeedPage<Record>> {
    const left = this.#suspendedUntil - this.#clock.elapsed();
    if (left > 0) {
      const end = new Date(this.#clock.now() + left).toLocaleString();
      throw new TronHistoryUnavailableException(`TronGrid: rate limited until ${end}`);
    }
    const request = { url: `${this.#baseUrl}${path}`, query: { limit: tronHistoryPageSize, fingerprint } };
    try {
      const { body } = await this.#key.use((headers) => this.#http.send({ ...request, headers }));
      return parse(body);
    } catch (error) {
      throw error instanceof HttpFailure ? this.#unavailable(error) : error;
    }
  }

  #unavailable({ body, message, status }: HttpFailure): TronHistoryUnavailableException {
    if (status !== 429 && status !== 403) {
      return new TronHistoryUnavailableException(`TronGrid: ${message}`);
    }
    const seconds = pauseWantedBy(body ?? '');
    this.#suspendedUntil = this.#clock.elapsed() + seconds * 1000;
    return new TronHistoryUnavailableException(
      `TronGrid: rate limited (HTTP ${status}); pausing for ${seconds} s`,
    );
  }
}

function pauseWantedBy(body: string): number {
  const seconds = Number(/suspended for (\d+) ?s/.exec(body)?.[1] ?? usualPauseSeconds);
  return Math.min(Math.max(seconds, 1), longestPauseSeconds);
}
