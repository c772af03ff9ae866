import type { DeviceClock } from '#/platform/clock/device_clock';
import { type HttpClient, type HttpClientFactory, HttpFailure } from '#/platform/http/http_client';
import { delay } from '#/toolkit/timers';
import { RestingServices } from '../../../network/resting_services';
import { retryAfterMs } from '../../../network/retry_after';
import { AppLogger } from '../../../utils/logger';
import { parseJson } from '../../../utils/parse_json';
import { EthHistoryUnavailableException } from './eth_history_unavailable_exception';
import { type EthIndexerEndpoint, ethIndexerEndpoints } from './eth_indexer_endpoint';
import type { EthRecordPage, EthTokenTxRecord, EthTxRecord } from './eth_records';
import {
  type EthRecordParser,
  ethHistoryPageSize,
  parseInternalTxList,
  parseTokenTxList,
  parseTxList,
} from './parse_eth_records';

const restMs = 30_000;
const longestRetryAfterMs = 3_000;
const perSecondPauseMs = 1_100;
/** Spreads the questions that were asked at the same moment. */
const mostJitterMs = 400;

const outages: ReadonlySet<string> = new Set([
  'connectTimeout',
  'sendTimeout',
  'receiveTimeout',
  'connectionError',
]);

interface HistorySourceParts {
  readonly http: HttpClientFactory;
  readonly clock: DeviceClock;
  readonly endpoints: readonly EthIndexerEndpoint[];
}

interface Question<Record> {
  readonly action: string;
  readonly address: string;
  /** From 1 on. */
  readonly page: number;
  readonly parse: EthRecordParser<Record>;
}

/**
 * Reads what an account did from indexers that speak Etherscan's language. One that fails rests, while the next one is
 * asked. Pages have ten records, the newest first; all throw an `EthHistoryUnavailableException`.
 */
export class EtherscanHistorySource {
  readonly #endpoints: readonly EthIndexerEndpoint[];
  readonly #http: HttpClient;
  readonly #resting: RestingServices<EthIndexerEndpoint>;

  constructor({ clock, endpoints, http }: HistorySourceParts) {
    this.#endpoints = endpoints;
    this.#http = http({ connectTimeout: 8_000, receiveTimeout: 12_000 });
    this.#resting = new RestingServices(clock, restMs);
  }

  static forNetwork(
    device: Pick<HistorySourceParts, 'clock' | 'http'>,
    apiKey: string,
    proxyBase: string,
  ): EtherscanHistorySource {
    const { clock, http } = device;
    return new EtherscanHistorySource({ clock, http, endpoints: ethIndexerEndpoints(apiKey, proxyBase) });
  }

  nativeTxs(address: string, page: number): Promise<EthRecordPage<EthTxRecord>> {
    return this.#fetchPage({ action: 'txlist', address, page, parse: parseTxList });
  }

  tokenTxs(address: string, page: number): Promise<EthRecordPage<EthTokenTxRecord>> {
    return this.#fetchPage({ action: 'tokentx', address, page, parse: parseTokenTxList });
  }

  internalTxs(address: string, page: number): Promise<EthRecordPage<EthTxRecord>> {
    return this.#fetchPage({ action: 'txlistinternal', address, page, parse: parseInternalTxList });
  }

  async #fetchPage<Record>(question: Question<Record>): Promise<EthRecordPage<Record>> {
    let lastError: unknown = null;
    for (const endpoint of this.#endpoints) {
      if (this.#resting.has(endpoint)) {
        lastError ??= new EthHistoryUnavailableException(
          `${endpoint.name} backing off after a rate limit or outage`,
        );
        continue;
      }
      const isLast = endpoint === this.#endpoints.at(-1);
      try {
        return await this.#askPatiently(endpoint, question, isLast);
      } catch (error) {
        lastError = error;
        if (needsRest(error, isLast)) {
          this.#resting.add(endpoint);
        }
        AppLogger.w(
          `Eth history (${question.action}): ${endpoint.name} failed, trying next source: ${error}`,
        );
      }
    }
    throw new EthHistoryUnavailableException(`every history source failed, last: ${lastError}`);
  }

  /** Asks a second time when the indexer only wants a pause. The last one is not worth a wait. */
  async #askPatiently<Record>(
    endpoint: EthIndexerEndpoint,
    question: Question<Record>,
    isLast: boolean,
  ): Promise<EthRecordPage<Record>> {
    try {
      return await this.#ask(endpoint, question);
    } catch (error) {
      const pause = isLast ? null : pauseWantedBy(error);
      if (pause === null) {
        throw error;
      }
      const wait = pause + Math.floor(Math.random() * (mostJitterMs + 1));
      AppLogger.d(
        `Eth history (${question.action}): ${endpoint.name} is over its per-second limit, asking again in ${wait} ms`,
      );
      await delay(wait);
      return this.#ask(endpoint, question);
    }
  }

  async #ask<Record>(
    { apiKey, chainId, name, url }: EthIndexerEndpoint,
    { action, address, page, parse }: Question<Record>,
  ): Promise<EthRecordPage<Record>> {
    const query = {
      chainid: chainId,
      module: 'account',
      action,
      address,
      page,
      offset: ethHistoryPageSize,
      sort: 'desc',
      apikey: apiKey,
    };
    const { body } = await this.#http.send({ url, query });
    const records = parse(parseJson(body));
    AppLogger.d(`Eth history (${action}): ${name} answered page ${page}`);
    return records;
  }
}

function needsRest(error: unknown, isLast: boolean): boolean {
  if (!(error instanceof HttpFailure)) {
    return /rate limit/i.test(String(error));
  }
  const { kind, status } = error;
  return status === 429 || (!isLast && (outages.has(kind) || (status ?? 0) >= 500));
}

/** In milliseconds. Null: a pause won't help. */
function pauseWantedBy(error: unknown): number | null {
  if (error instanceof HttpFailure) {
    const pause = error.status === 429 ? retryAfterMs(error) : null;
    return pause !== null && pause <= longestRetryAfterMs ? pause : null;
  }
  const text = String(error).toLowerCase();
  return text.includes('rate limit') && text.includes('per sec') ? perSecondPauseMs : null;
}
