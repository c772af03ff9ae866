import {
  type HttpClient,
  type HttpClientFactory,
  HttpFailure,
  type HttpRequest,
} from '#/platform/http/http_client';
import { delay } from '#/toolkit/timers';
import { NetworkException, ServerException } from '../error/exceptions';
import { isJsonObject } from '../utils/json_object';
import { AppLogger } from '../utils/logger';
import { parseJsonOrNull } from '../utils/parse_json_or_null';

/** Sentences for when there is no answer. */
export interface JsonServiceTexts {
  /** Begins log lines: "Swap quotes failed: …". */
  readonly name: string;
  readonly notConfigured: string;
  readonly unreachable: string;
  readonly timedOut: string;
  /** The server refused without saying why. */
  readonly refused: string;
}

export interface JsonServiceAnswer {
  readonly status: number;
  /** Null: no JSON. Undefined: nothing at all. */
  readonly body: unknown;
}

const connectTimeout = 15_000;
const answerTimeout = 30_000;
const pauses: readonly number[] = [300, 600];

/** A service that is asked in JSON. It repeats only what never left. */
export class JsonService {
  readonly #http: HttpClient | null;
  readonly #texts: JsonServiceTexts;

  constructor(clients: HttpClientFactory, baseUrl: string, texts: JsonServiceTexts) {
    this.#texts = texts;
    this.#http = baseUrl
      ? clients({
          baseUrl,
          headers: { 'Content-Type': 'application/json' },
          connectTimeout,
          sendTimeout: answerTimeout,
          receiveTimeout: answerTimeout,
        })
      : null;
  }

  /** Whatever goes wrong is an exception with a text for it. `call` names the request in the log. */
  async ask(call: string, request: HttpRequest): Promise<JsonServiceAnswer> {
    try {
      return await this.send(call, request);
    } catch (error) {
      throw error instanceof HttpFailure ? this.exceptionOf(error) : error;
    }
  }

  /** The same, for who has to know whether the request may have arrived: throws the `HttpFailure`. */
  async send(call: string, request: HttpRequest): Promise<JsonServiceAnswer> {
    if (!this.#http) {
      throw new ServerException(this.#texts.notConfigured);
    }
    for (let retry = 0; ; retry += 1) {
      try {
        const { body, status } = await this.#http.send(request);
        return { status, body: body === '' ? undefined : parseJsonOrNull(body) };
      } catch (error) {
        const pause = pauses[retry];
        if (!(error instanceof HttpFailure)) {
          throw error;
        }
        const { kind, status } = error;
        const answered = status === null ? '' : ` (HTTP ${status})`;
        AppLogger.e(`${this.#texts.name} ${call} failed: ${kind}${answered}`);
        if (pause === undefined || !isUnreachable(error)) {
          throw error;
        }
        await delay(pause);
      }
    }
  }

  exceptionOf(failure: HttpFailure, refused = this.#texts.refused): NetworkException | ServerException {
    const { timedOut, unreachable } = this.#texts;
    if (isUnreachable(failure)) {
      return new NetworkException(unreachable);
    }
    if (failure.kind === 'receiveTimeout' || failure.kind === 'sendTimeout') {
      return new NetworkException(timedOut);
    }
    return new ServerException(refusalIn(failure.body) ?? refused, failure.status);
  }
}

/** A request with a body in JSON. */
export function posted(url: string, body: object): HttpRequest {
  return { method: 'POST', url, body: JSON.stringify(body) };
}

function isUnreachable({ kind }: HttpFailure): boolean {
  return kind === 'connectTimeout' || kind === 'connectionError';
}

/** The server's own words. */
function refusalIn(body: string | null): string | null {
  const json = body === null ? null : parseJsonOrNull(body);
  const words = isJsonObject(json) ? (json.error ?? json.message) : null;
  return typeof words === 'string' && words !== '' ? words : null;
}
