import type { HttpClient, HttpClientFactory, HttpRequest } from '#/platform/http/http_client';
import { isJsonObject, type JsonObject } from '../utils/json_object';
import { AppLogger } from '../utils/logger';
import { parseJsonOrNull } from '../utils/parse_json_or_null';

/** A note as the server knows it. */
export interface SharedNotesRecord {
  readonly recordId: string;
  /** Sealed, in base64. */
  readonly blob: string;
}

/**
 * - `unavailable`: this server keeps no notes.
 * - `transient`: it couldn't be reached, or answered something else than what was asked.
 */
export type SharedNotesOutcome =
  'ok' | 'badRequest' | 'forbidden' | 'unavailable' | 'bucketFull' | 'tooLarge' | 'rateLimited' | 'transient';

export interface SharedNotesPage {
  readonly outcome: SharedNotesOutcome;
  readonly records: readonly SharedNotesRecord[];
  /** Where the next page begins. */
  readonly cursor: number;
  readonly hasMore: boolean;
}

interface Answer {
  readonly outcome: SharedNotesOutcome;
  readonly body: string;
  readonly status: number | null;
}

const timeoutMs = 10_000;
const wholeTimeoutMs = 30_000;
const largestPage = 100;
/** Three times what a full page has. */
const largestAnswer = 1024 * 1024;

const refusals: Readonly<Record<number, SharedNotesOutcome>> = {
  400: 'badRequest',
  403: 'forbidden',
  404: 'unavailable',
  409: 'bucketFull',
  413: 'tooLarge',
  429: 'rateLimited',
};

/** Brings sealed notes to the server and back. Whatever goes wrong is an outcome, never an exception. */
export class SharedNotesApi {
  /** Null: switched off. */
  readonly #http: HttpClient | null;

  /** An empty address switches it off. */
  constructor(clients: HttpClientFactory, baseUrl: string) {
    this.#http = baseUrl
      ? clients({
          baseUrl,
          headers: { 'Content-Type': 'application/json' },
          connectTimeout: timeoutMs,
          sendTimeout: timeoutMs,
          receiveTimeout: timeoutMs,
          wholeTimeout: wholeTimeoutMs,
          largestAnswer,
          acceptStatus: () => true,
        })
      : null;
  }

  async push(
    bucketId: string,
    records: readonly SharedNotesRecord[],
    writeToken: string,
  ): Promise<SharedNotesOutcome> {
    if (records.length === 0) {
      return 'ok';
    }
    const { outcome, status } = await this.#ask({
      method: 'POST',
      url: `/notes/${bucketId}`,
      headers: { 'x-notes-write-token': writeToken },
      body: JSON.stringify({ records: records.map(({ recordId, blob }) => ({ recordId, blob })) }),
    });
    report('push', outcome, status);
    return outcome;
  }

  /** What has been written since the page that ended with this cursor; 0 stands for the beginning. */
  async pull(bucketId: string, since: number): Promise<SharedNotesPage> {
    const { outcome, body, status } = await this.#ask({
      url: `/notes/${bucketId}`,
      query: { since, limit: largestPage },
    });
    const page = outcome === 'ok' ? parseJsonOrNull(body) : null;
    if (isJsonObject(page) && !isOverfull(page)) {
      return pageOf(page, since);
    }
    const failure = outcome === 'ok' ? 'transient' : outcome;
    report('pull', failure, status);
    return { outcome: failure, records: [], cursor: 0, hasMore: false };
  }

  async #ask(request: HttpRequest): Promise<Answer> {
    if (!this.#http) {
      return { outcome: 'unavailable', body: '', status: null };
    }
    try {
      const { status, body } = await this.#http.send(request);
      const isDone = status >= 200 && status < 300;
      return { outcome: isDone ? 'ok' : (refusals[status] ?? 'transient'), body, status };
    } catch {
      // Its text may name the bucket.
      return { outcome: 'transient', body: '', status: null };
    }
  }
}

const isOverfull = ({ records }: JsonObject) => Array.isArray(records) && records.length > largestPage;

/**
 * A cursor never goes back, so a wrong one would hide all that comes later. Where nothing was written there is nothing to
 * get past.
 */
function pageOf({ records, cursor, hasMore }: JsonObject, since: number): SharedNotesPage {
  const found = Array.isArray(records) ? records : [];
  const moves = found.length > 0 && typeof cursor === 'number' && Number.isSafeInteger(cursor);
  return {
    outcome: 'ok',
    records: found.filter(isRecord),
    cursor: moves ? Math.max(cursor, since) : since,
    hasMore: hasMore === true,
  };
}

function isRecord(value: unknown): value is SharedNotesRecord {
  return isJsonObject(value) && typeof value.recordId === 'string' && typeof value.blob === 'string';
}

function report(call: 'push' | 'pull', outcome: SharedNotesOutcome, status: number | null): void {
  if (outcome !== 'ok') {
    AppLogger.w(`Shared notes ${call}: ${outcome}${status === null ? '' : ` (HTTP ${status})`}`);
  }
}
