/*
 * Sends JSON-RPC calls to one node over HTTP and turns each reply into a result or a typed
 * exception. Single requests and batches both pass through `#post`, which handles a refused key
 * and one rate-limit pause, and then through `#resultIn`, which separates results from errors. A
 * batch is first split into groups without repeated methods, and its results are put back in the
 * order of the calls. Refused keys are kept in a set that all clients share, so one client's
 * refusal counts for the others too.
 */
import { type HttpClient, type HttpClientFactory, HttpFailure } from '#/platform/http/http_client';
import { delay } from '#/toolkit/timers';
import { isRateLimit } from '../../../network/ask_patiently';
import { retryAfterMs } from '../../../network/retry_after';
import { workAtOnce } from '../../../network/work_at_once';
import { isHeliusHost, stripApiKey, withHeliusKey } from '../../../nodes/helius_key';
import { nodeHost } from '../../../nodes/node_host';
import { isJsonObject, type JsonObject } from '../../../utils/json_object';
import { AppLogger } from '../../../utils/logger';
import { parseJson } from '../../../utils/parse_json';
import { parseJsonOrNull } from '../../../utils/parse_json_or_null';
import { writeJson } from '../../../utils/write_json';
import { silenceOf } from '../../node_trouble';
import { rejectedHeliusKeys } from './rejected_helius_keys';
import { type SolanaCall, type SolanaRpc, SolanaRpcException, SolanaTransportException } from './solana_rpc';

/**
 * Used when a 429 names no pause that can be read.
 */
const rateLimitPauseMs = 800;
const longestPauseMs = 10_000;
/** Public nodes count the requests of each second. */
const mostAtOnce = 5;

/**
 * A parsed body together with how it came, since an error sent with a 5xx or 429 may not be the
 * node's own.
 */
interface Answer {
  readonly json: unknown;
  readonly isGatewayTrouble: boolean;
}

/**
 * Tells `workAtOnce` which failures mean overload. A rate limit without a JSON-RPC error in its
 * body is recognised by the `cause` that `#refusalIn` attaches.
 */
function isTooMuch(error: unknown): boolean {
  return error instanceof SolanaRpcException
    ? error.isGatewayTrouble
    : error instanceof SolanaTransportException && isRateLimit(error.cause);
}

/** Asks one Solana node over HTTP. */
export class SolanaRpcClient implements SolanaRpc {
  readonly url: string;
  readonly #http: HttpClient;
  readonly #givenKey: string;
  /**
   * Ids don't repeat within a client; `#batchOnce` relies on that to pair replies with requests.
   */
  #nextId = 1;

  constructor(clients: HttpClientFactory, url: string, apiKey = '') {
    this.url = url;
    // The key is kept for Helius hosts only, so no other node is ever sent it.
    this.#givenKey = isHeliusHost(url) ? apiKey : '';
    this.#http = clients({
      headers: { 'Content-Type': 'application/json' },
      connectTimeout: 8_000,
      sendTimeout: 8_000,
      receiveTimeout: 15_000,
    });
  }

  async request(method: string, params: readonly unknown[] = []): Promise<unknown> {
    return this.#resultIn(await this.#post(this.#requestOf([method, params])), method);
  }

  /** Nodes refuse a body that asks for one method twice, so repeated ones go out in requests of their own. */
  async batch(calls: readonly SolanaCall[]): Promise<readonly unknown[]> {
    const seen = new Map<string, number>();
    const groups: number[][] = [];
    calls.forEach(([method], place) => {
      // The nth use of a method goes into the nth group: for methods A, B, A the groups are [0, 1]
      // and [2].
      const group = seen.get(method) ?? 0;
      seen.set(method, group + 1);
      groups[group] = [...(groups[group] ?? []), place];
    });
    // Groups may finish in any order, so each writes its answers to the places of its own calls.
    const results: unknown[] = calls.map(() => null);
    const ask = async (places: readonly number[]) => {
      const answers = await this.#batchOnce(places.map((place) => calls[place] as SolanaCall));
      places.forEach((place, index) => {
        results[place] = answers[index];
      });
    };
    await workAtOnce(groups, ask, { most: mostAtOnce, isTooMuch });
    return results;
  }

  close(): void {
    this.#http.close();
  }

  /**
   * Read anew for every attempt, because any client may have had the key refused in the meantime.
   */
  get #apiKey(): string {
    return rejectedHeliusKeys.has(this.#givenKey) ? '' : this.#givenKey;
  }

  get #host(): string {
    return nodeHost(this.url);
  }

  async #batchOnce(calls: readonly SolanaCall[]): Promise<readonly unknown[]> {
    const [first] = calls;
    if (first && calls.length === 1) {
      return [await this.request(...first)];
    }
    const requests = calls.map((call) => this.#requestOf(call));
    const answer = await this.#post(requests);
    if (!Array.isArray(answer.json)) {
      // A node may answer a whole batch with one error object; this throws that error with its
      // code. An object without an error falls through to the next line.
      this.#resultIn(answer, 'a batch');
      throw new SolanaTransportException(`${this.#host} did not answer a batch`);
    }
    // JSON-RPC lets a server answer a batch in any order, so replies are found by id. A missing
    // one becomes undefined, which `#resultIn` reports as no answer to that method.
    const replies = new Map(answer.json.filter(isJsonObject).map((reply) => [reply.id, reply]));
    return requests.map(({ id, method }) => this.#resultIn({ ...answer, json: replies.get(id) }, method));
  }

  #requestOf([method, params = []]: SolanaCall) {
    return { jsonrpc: '2.0', id: this.#nextId++, method, params };
  }

  async #post(body: JsonObject | readonly JsonObject[]): Promise<Answer> {
    // One pause for each body: a second 429 goes to `#refusalIn`.
    let mayWait = true;
    for (;;) {
      // Another request may lose the key at the same moment, so what counts is what this one was sent with.
      const key = this.#apiKey;
      try {
        return { json: await this.#send(withHeliusKey(this.url, key), body), isGatewayTrouble: false };
      } catch (error) {
        // This lets through the exception that `#send` throws for a body that isn't JSON.
        if (!(error instanceof HttpFailure)) {
          throw error;
        }
        const { status } = error;
        if ((status === 401 || status === 403) && key !== '') {
          AppLogger.w(`Solana: ${this.#host} refused the API key (HTTP ${status}); going on without it`);
          rejectedHeliusKeys.add(key);
        } else if (status === 429 && mayWait) {
          mayWait = false;
          // With "retry-after: 120" it waits 10 seconds, not two minutes.
          await delay(Math.min(retryAfterMs(error) ?? rateLimitPauseMs, longestPauseMs));
        } else {
          return this.#refusalIn(error);
        }
      }
    }
  }

  async #send(url: string, body: JsonObject | readonly JsonObject[]): Promise<unknown> {
    // Sending stays outside the `try`, so that an `HttpFailure` reaches `#post` with its status
    // instead of being taken for unreadable JSON.
    const answer = await this.#http.send({ method: 'POST', url, body: writeJson(body) });
    try {
      return parseJson(answer.body);
    } catch {
      throw new SolanaTransportException(`${this.#host} answered something other than JSON`);
    }
  }

  /** Nodes also send their errors with another status than 200. */
  #refusalIn(failure: HttpFailure): Answer {
    const { body, status } = failure;
    const json = parseJsonOrNull(body ?? '');
    if (isJsonObject(json) && isJsonObject(json.error)) {
      return { json, isGatewayTrouble: status !== null && (status >= 500 || status === 429) };
    }
    throw new SolanaTransportException(
      `${this.#host} ${status === null ? silenceOf(failure) : `answered HTTP ${status}`}`,
      { cause: failure },
    );
  }

  #resultIn({ isGatewayTrouble, json }: Answer, what: string): unknown {
    if (!isJsonObject(json)) {
      throw new SolanaTransportException(`${this.#host} gave no answer to ${what}`);
    }
    // A missing `error` counts as null, and so does a missing `result`: a reply with neither
    // yields null.
    const { error = null, result = null } = json;
    if (error === null) {
      return result;
    }
    const { code, data, message } = isJsonObject(error) ? error : { message: error };
    // The message is stripped with the key as given, because `#apiKey` is empty once the key was
    // refused. An error that is a bare string becomes the message, with code 0.
    throw new SolanaRpcException(
      typeof code === 'number' ? code : 0,
      stripApiKey(typeof message === 'string' ? message : writeJson(message ?? ''), this.#givenKey),
      data ?? null,
      isGatewayTrouble,
    );
  }
}
