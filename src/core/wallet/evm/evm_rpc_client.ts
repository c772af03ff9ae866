import type { HttpClient, HttpClientFactory } from '#/platform/http/http_client';
import { FormatException } from '#/toolkit/format_exception';
import { askPatiently, usualPauses } from '../../network/ask_patiently';
import { jsonMember } from '../../utils/json_member';
import { isJsonObject, type JsonObject } from '../../utils/json_object';
import { parseJson } from '../../utils/parse_json';
import { writeJson } from '../../utils/write_json';
import { EvmRpcException } from './evm_rpc_exception';

export interface EvmRpc {
  /**
   * The "result" of the node's answer. Throws an `EvmRpcException` for a refusal, and an `HttpFailure` when there is no
   * answer.
   */
  call(method: string, params?: readonly unknown[]): Promise<unknown>;
}

/** Asks one Ethereum node. */
export class EvmRpcClient implements EvmRpc {
  readonly #http: HttpClient;
  readonly #url: string;
  readonly #rateLimitBackoff: readonly number[];
  #lastId = 0;

  constructor(clients: HttpClientFactory, url: string, { rateLimitBackoff = usualPauses } = {}) {
    this.#url = url;
    this.#rateLimitBackoff = rateLimitBackoff;
    this.#http = clients({
      headers: { 'Content-Type': 'application/json' },
      connectTimeout: 8_000,
      sendTimeout: 8_000,
      receiveTimeout: 12_000,
    });
  }

  async call(method: string, params: readonly unknown[] = []): Promise<unknown> {
    const answer = parseJson(await this.#post(method, params));
    if (!isJsonObject(answer)) {
      throw new FormatException('the answer is not a JSON object');
    }
    if ((answer.error ?? null) !== null) {
      throw refusalOf(answer);
    }
    return answer.result ?? null;
  }

  #post(method: string, params: readonly unknown[]): Promise<string> {
    return askPatiently(async () => {
      this.#lastId += 1;
      const body = writeJson({ jsonrpc: '2.0', id: this.#lastId, method, params });
      return (await this.#http.send({ method: 'POST', url: this.#url, body })).body;
    }, this.#rateLimitBackoff);
  }
}

function refusalOf({ error }: JsonObject): EvmRpcException {
  const message = isJsonObject(error) ? error.message : error;
  const code = jsonMember(error, 'code');
  const data = jsonMember(error, 'data');
  const inner = jsonMember(data, 'data');
  return new EvmRpcException(
    typeof message === 'string' ? message : writeJson(message),
    typeof code === 'number' ? code : null,
    [typeof data === 'string' && data.startsWith('0x') ? data : inner].find(isText) ?? null,
  );
}

function isText(value: unknown): value is string {
  return typeof value === 'string';
}
