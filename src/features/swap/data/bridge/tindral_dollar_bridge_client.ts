/*
 * Sends requests to the bridge through a `JsonService` and unwraps what comes back. Most calls go
 * through `#ask`, which lets `#send` do the request and then has `payloadOf` take the payload out
 * of the body. Refusals are recognised in two places: `#send` handles failures of the HTTP
 * request, and `payloadOf` handles a refusing status inside a body that arrived normally. The
 * client keeps nothing between calls, so they can be made in any order.
 */
import { ServerException } from '#/core/error/exceptions';
import { JsonService, type JsonServiceAnswer, posted } from '#/core/network/json_service';
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { parseJsonOrNull } from '#/core/utils/parse_json_or_null';
import { type HttpClientFactory, HttpFailure, type HttpRequest } from '#/platform/http/http_client';
import { UnreadableAnswerException } from '../../domain/unreadable_answer_exception';
import { BridgeServerException } from './bridge_server_exception';
import type {
  WireDepositAddressRequest,
  WireExactEstimateQuestion,
  WireFeeEstimateQuestion,
  WireRouteRequest,
} from './bridge_wire';

/** Asks the dollar bridge. Gives its JSON as it comes, and throws its refusals as `BridgeServerException`. */
export class TindralDollarBridgeClient {
  readonly #service: JsonService;

  constructor(clients: HttpClientFactory, baseUrl: string) {
    // An empty base URL is passed on empty. Without the guard it would become `/tindral-swap`,
    // which no longer shows that the URL is missing.
    this.#service = new JsonService(clients, baseUrl && `${baseUrl}/tindral-swap`, {
      name: 'TindralDollar bridge',
      notConfigured: 'TindralDollar bridge URL is not configured',
      unreachable: 'Could not reach the TindralDollar bridge',
      timedOut: 'The TindralDollar bridge timed out',
      refused: 'TindralDollar bridge request failed',
    });
  }

  fetchRates(): Promise<JsonObject> {
    return this.#ask('rates');
  }

  fetchStatus(): Promise<JsonObject> {
    return this.#ask('status');
  }

  fetchApplicationData(): Promise<JsonObject> {
    return this.#ask('application-data');
  }

  /** What is paid out on Ethereum. */
  fetchWithdrawalTokens(): Promise<readonly JsonObject[]> {
    return this.#askForRows('withdrawal-tokens');
  }

  /** What wallets can deposit. */
  fetchDepositTokens(): Promise<readonly JsonObject[]> {
    return this.#askForRows('deposit-tokens');
  }

  fetchFeeEstimate(question: WireFeeEstimateQuestion | WireExactEstimateQuestion): Promise<JsonObject> {
    return this.#ask('fee-estimate', posted('/fee-estimate', question));
  }

  initiateSwapRoute(route: WireRouteRequest): Promise<JsonObject> {
    return this.#ask('initiate-swap-route', posted('/initiate-swap-route', route));
  }

  /** The deposits that came by the route since then. */
  fetchRouteSessions(routeId: string, after: number | null): Promise<JsonObject> {
    // Encoding keeps an id within one path segment: `a/b` becomes `a%2Fb`.
    return this.#ask('swap-route', { url: `/swap-route/${encodeURIComponent(routeId)}`, query: { after } });
  }

  fetchSwapSession(depositTxId: string): Promise<JsonObject> {
    return this.#ask('swap-session', { url: `/swap-session/${encodeURIComponent(depositTxId)}` });
  }

  /** What became of a deposit that the wallet paid itself. Status 0 while the bridge doesn't know of it. */
  async fetchDepositSettlement(uuid: string): Promise<JsonObject> {
    // Uses `#send` directly, because `payloadOf` would throw on a body with status 404. What
    // `#send` throws still reaches the caller.
    const { body } = await this.#send('zano-side-uuid', {
      url: `/zano-side-uuid/${encodeURIComponent(uuid)}`,
    });
    return isJsonObject(body) && isJsonObject(body.payload) ? body.payload : { status: 0 };
  }

  fetchCoinDeposit(coinPath: string, depositId: string): Promise<JsonObject> {
    // `coinPath` enters the URL as it is, so it must already be a valid path; only the id is
    // encoded.
    return this.#ask(`${coinPath}/deposit`, { url: `/${coinPath}/deposit/${encodeURIComponent(depositId)}` });
  }

  /** An address that takes the coin and pays for it on Zano. */
  createCoinDepositAddress(coinPath: string, zanoAddress: string): Promise<JsonObject> {
    const request: WireDepositAddressRequest = { zanoAddress, destinationAsset: 'TDUSD' };
    return this.#ask(`${coinPath}/deposit-address`, posted(`/${coinPath}/deposit-address`, request));
  }

  queryWalletAddress(address: string): Promise<JsonObject> {
    return this.#ask('wallet-query-address', posted('/wallet-query-address', { address }));
  }

  async #ask(call: string, request: HttpRequest = { url: `/${call}` }): Promise<JsonObject> {
    return payloadOf(call, await this.#send(call, request));
  }

  async #askForRows(call: string): Promise<readonly JsonObject[]> {
    // An array is not a payload object, so `payloadOf` returns the whole body and the rows are
    // still under `payload`. From `[{ a: 1 }, 2]` only `{ a: 1 }` is kept, and a payload that
    // isn't an array gives no rows.
    const { payload } = await this.#ask(call);
    return Array.isArray(payload) ? payload.filter(isJsonObject) : [];
  }

  async #send(call: string, request: HttpRequest): Promise<JsonServiceAnswer> {
    try {
      return await this.#service.send(call, request);
    } catch (error) {
      if (!(error instanceof HttpFailure)) {
        throw error;
      }
      const exception = this.#service.exceptionOf(error);
      const body = error.body === null ? null : parseJsonOrNull(error.body);
      // Only a server error whose body has the bridge's own form is upgraded, so callers can read
      // details such as `{ max: 5 }` from its payload. The status is that of HTTP here, not the
      // one in the body. A missing or unparsable body leaves the service's exception as it is.
      throw exception instanceof ServerException && isEnvelope(body)
        ? new BridgeServerException(exception.message, error.status, payloadIn(body))
        : exception;
    }
  }
}

/** Refusals can come with the HTTP status of a success. */
function payloadOf(call: string, { body, status: httpStatus }: JsonServiceAnswer): JsonObject {
  if (!isJsonObject(body)) {
    throw new UnreadableAnswerException(
      `TindralDollar bridge ${call} returned a non-object body`,
      httpStatus,
    );
  }
  const { status } = body;
  // A missing or non-integer status counts as success, so a bare `{ buy: 1 }` is returned whole.
  // Any integer other than 200 goes on to be thrown.
  if (!isInteger(status) || status === 200) {
    return payloadIn(body) ?? body;
  }
  if (isEnvelope(body)) {
    throw new BridgeServerException(body.message, status, payloadIn(body));
  }
  // Reached when the message is not a string. `{ status: 500, message: 7 }` gives a
  // `ServerException` with the text "7", while a null or absent message makes the answer
  // unreadable.
  throw (body.message ?? null) === null
    ? new UnreadableAnswerException(`TindralDollar bridge ${call} failed`, status)
    : new ServerException(`${body.message}`, status);
}

/** The form in which the bridge itself refuses. */
function isEnvelope(body: unknown): body is JsonObject & { readonly message: string } {
  return isJsonObject(body) && isInteger(body.status) && typeof body.message === 'string';
}

function payloadIn({ payload }: JsonObject): JsonObject | null {
  return isJsonObject(payload) ? payload : null;
}

function isInteger(value: unknown): value is number {
  return typeof value === 'number' && Number.isInteger(value);
}
