/*
 * Sends JSON-RPC requests by POST and returns the result object of each reply. `callRaw` builds
 * the body, `resultOf` checks what comes back, and `exceptionFor` turns a failure into an
 * exception for the caller. A reply that is not JSON-RPC is thrown as an `HttpFailure`, so it
 * takes the same way through the log as a failure of the network. Only a connection that never
 * came about is tried again.
 */
import {
  type HttpClient,
  type HttpClientFactory,
  HttpFailure,
  type HttpResponse,
} from '#/platform/http/http_client';
import { delay } from '#/toolkit/timers';
import { NetworkException, RpcException, ServerException } from '../../error/exceptions';
import { isJsonObject, type JsonObject } from '../../utils/json_object';
import { AppLogger } from '../../utils/logger';
import { parseJsonOrNull } from '../../utils/parse_json_or_null';

const maxRetries = 2;
const retryStepMs = 300;

/** Calls the JSON-RPC interface of one Zano or Monero daemon. */
export class JsonRpcClient {
  readonly #http: HttpClient;
  #lastId = 0;

  /** `baseUrl` is the node's address with its scheme. */
  constructor(clients: HttpClientFactory, baseUrl: string) {
    this.#http = clients({
      baseUrl,
      headers: { 'Content-Type': 'application/json' },
      connectTimeout: 15_000,
      sendTimeout: 30_000,
      receiveTimeout: 30_000,
    });
  }

  call(method: string, params: unknown): Promise<JsonObject> {
    return this.callRaw(method, params);
  }

  /** The daemon's "result". Some methods take a bare text as `params`. */
  async callRaw(method: string, params: unknown): Promise<JsonObject> {
    this.#lastId += 1;
    // Built once, before the loop, so that each repeat has the same id.
    const body = JSON.stringify({ jsonrpc: '2.0', id: String(this.#lastId), method, params });
    for (let retry = 1; ; retry += 1) {
      try {
        // The `await` keeps a rejection inside this `try`; without it the failure would skip the
        // log and the retries.
        return resultOf(await this.#http.send({ method: 'POST', url: '/json_rpc', body }));
      } catch (error) {
        // An `RpcException` from `resultOf` leaves here: the daemon has answered, and asking again
        // is no help.
        if (!(error instanceof HttpFailure)) {
          throw error;
        }
        const status = error.status === null ? '' : ` (HTTP ${error.status})`;
        AppLogger.e(`JSON-RPC ${method} failed: ${error.kind}${status}`);
        if (error.kind !== 'connectTimeout' && error.kind !== 'connectionError') {
          throw exceptionFor(error);
        }
        // Tries 1 and 2 are followed by pauses of 300 and 600 ms; the third failure ends the call.
        if (retry > maxRetries) {
          throw new NetworkException('Could not reach RPC endpoint');
        }
      }
      await delay(retryStepMs * retry);
    }
  }
}

function exceptionFor({ kind, status }: HttpFailure): Error {
  return kind === 'receiveTimeout'
    ? new NetworkException('RPC endpoint timed out')
    : new ServerException('RPC request failed', status);
}

/** Anything but a JSON-RPC reply, such as the log-in page of a hotel's network, counts as a failed request. */
function resultOf({ status, body }: HttpResponse): JsonObject {
  const reply = body === '' ? {} : parseJsonOrNull(body);
  if (isJsonObject(reply)) {
    // The defaults make a missing field the same as one that is null.
    const { error = null, result = null } = reply;
    if (isJsonObject(error)) {
      throw new RpcException(String(error.message ?? 'Unknown RPC error'));
    }
    if (error === null && (result === null || isJsonObject(result))) {
      return result ?? {};
    }
  }
  throw new HttpFailure('badResponse', 'not a JSON-RPC reply', status);
}
