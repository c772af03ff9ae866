import type { HttpClient, HttpClientFactory } from '#/platform/http/http_client';
import { askPatiently, usualPauses } from '../../network/ask_patiently';
import { isJsonObject, type JsonObject } from '../../utils/json_object';
import { parseJson } from '../../utils/parse_json';
import { writeJson } from '../../utils/write_json';
import { TronGridKey } from './tron_grid_key';
import { TronRpcException } from './tron_rpc_exception';

export interface TronRpc {
  /**
   * A method of the node's wallet API. Throws a `TronRpcException` for a refusal, and an `HttpFailure` when there is no
   * answer.
   */
  post(method: string, body?: JsonObject): Promise<JsonObject>;
}

/** Asks one Tron node. */
export class TronRpcClient implements TronRpc {
  readonly #http: HttpClient;
  readonly #base: string;
  readonly #key: TronGridKey;
  readonly #rateLimitBackoff: readonly number[];

  constructor(clients: HttpClientFactory, url: string, { apiKey = '', rateLimitBackoff = usualPauses } = {}) {
    this.#base = url.replace(/\/$/, '');
    this.#key = new TronGridKey(apiKey, url);
    this.#rateLimitBackoff = rateLimitBackoff;
    this.#http = clients({
      headers: { 'Content-Type': 'application/json' },
      connectTimeout: 8_000,
      sendTimeout: 8_000,
      receiveTimeout: 12_000,
    });
  }

  post(method: string, body: JsonObject = {}): Promise<JsonObject> {
    const request = { method: 'POST', url: `${this.#base}/wallet/${method}`, body: writeJson(body) };
    return askPatiently(async () => {
      const response = await this.#key.use((headers) => this.#http.send({ ...request, headers }));
      return decodeTronResponse(response.body);
    }, this.#rateLimitBackoff);
  }
}

export function decodeTronResponse(body: string): JsonObject {
  const answer = body.trim() === '' ? null : parseAnswer(body);
  if (answer === null) {
    return {};
  }
  if (!isJsonObject(answer)) {
    throw new TronRpcException(`unexpected response shape: ${writeJson(answer)}`);
  }
  const { Error: refusal = null } = answer;
  if (refusal !== null) {
    throw new TronRpcException(typeof refusal === 'string' ? refusal : writeJson(refusal));
  }
  return answer;
}

function parseAnswer(body: string): unknown {
  try {
    return parseJson(body);
  } catch {
    throw new TronRpcException('the node answered something other than JSON');
  }
}
