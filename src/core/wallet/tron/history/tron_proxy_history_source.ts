import { type HttpClient, type HttpClientFactory, HttpFailure } from '#/platform/http/http_client';
import { nodeHost } from '../../../nodes/node_host';
import type { FeedPage } from '../../history/feed_buffer';
import { parseTronTokenTransfers, parseTronTransactions, type TronPageParser } from './parse_tron_history';
import type { TronHistorySource } from './tron_history_records';
import { TronHistoryUnavailableException } from './tron_history_unavailable_exception';

export const tronHistoryPageSize = 50;

/** Our own server, which asks TronGrid with a key of its own. */
export class TronProxyHistorySource implements TronHistorySource {
  readonly #http: HttpClient;
  readonly #baseUrl: string;

  constructor(clients: HttpClientFactory, baseUrl: string) {
    this.#http = clients({ connectTimeout: 5_000, receiveTimeout: 12_000 });
    this.#baseUrl = baseUrl.replace(/\/$/, '');
  }

  transactions(address: string, cursor: string | null = null) {
    return this.#page('/tron/txs', address, cursor, parseTronTransactions);
  }

  tokenTransfers(address: string, cursor: string | null = null) {
    return this.#page('/tron/token-txs', address, cursor, parseTronTokenTransfers);
  }

  toString(): string {
    return `the history proxy (${nodeHost(this.#baseUrl)})`;
  }

  async #page<Record>(
    path: string,
    address: string,
    fingerprint: string | null,
    parse: TronPageParser<Record>,
  ): Promise<FeedPage<Record>> {
    const query = { address, limit: tronHistoryPageSize, fingerprint };
    try {
      const { body } = await this.#http.send({ url: `${this.#baseUrl}${path}`, query });
      return parse(body);
    } catch (error) {
      if (!(error instanceof HttpFailure)) {
        throw error;
      }
      const reason = error.status === null ? error.message : `HTTP ${error.status}`;
      throw new TronHistoryUnavailableException(`history proxy: ${reason}`);
    }
  }
}
