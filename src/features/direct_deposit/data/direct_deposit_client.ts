/*
 * Sends the Direct Deposit calls and checks that each answer is a JSON object. The public methods
 * go through `#ask`, which checks the body, and `#send`, which sets the header and turns HTTP
 * failures into the app's exceptions. Nothing inside the object is validated, except that `health`
 * reads its flag.
 */
import { ServerException } from '#/core/error/exceptions';
import { JsonService, posted } from '#/core/network/json_service';
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { type HttpClientFactory, HttpFailure, type HttpRequest } from '#/platform/http/http_client';

const unreachable = 'Could not reach Direct Deposit service';

/** Asks the proxy before the swap partner that watches deposit addresses. Gives its JSON as it comes. */
export class DirectDepositClient {
  readonly #service: JsonService;

  constructor(clients: HttpClientFactory, baseUrl: string) {
    this.#service = new JsonService(clients, baseUrl, {
      name: 'DirectDeposit',
      notConfigured: 'Direct Deposit proxy URL is not configured',
      unreachable,
      timedOut: unreachable,
      refused: 'Direct Deposit request failed',
    });
  }

  /** Answers the same user each time that it is asked for an address. */
  createUser(zanoAddress: string, label: string): Promise<JsonObject> {
    // The wallet address doubles as the external id, so the same wallet asks under the same id.
    const user = { external_user_id: zanoAddress, zano_address: zanoAddress, label };
    return this.#ask('createUser', posted('/partner/users', user));
  }

  getUser(userId: string): Promise<JsonObject> {
    return this.#ask('getUser', { url: userPath(userId) });
  }

  /** The partner looks for deposits more often for a while. */
  async expectDeposit(userId: string): Promise<void> {
    await this.#ask('expectDeposit', { method: 'POST', url: `${userPath(userId)}/expect-deposit` });
  }

  async health(): Promise<boolean> {
    // Only the boolean true counts; the string "true" gives false. A failed request rejects
    // instead of giving false.
    return (await this.#ask('health', { url: '/partner/health' })).up === true;
  }

  async #ask(call: string, request: HttpRequest): Promise<JsonObject> {
    // An answer without a body counts as an empty object; a body that is not an object, such as a
    // list, throws.
    const { body = {} } = await this.#send(call, request);
    if (!isJsonObject(body)) {
      throw new ServerException(`Unexpected Direct Deposit response for ${call}`);
    }
    return body;
  }

  async #send(call: string, request: HttpRequest) {
    try {
      // `headers` comes after the spread, so it replaces any headers in the request.
      return await this.#service.send(call, { ...request, headers: { Accept: 'application/json' } });
    } catch (error) {
      // Errors that are not an `HttpFailure` pass through unchanged.
      throw error instanceof HttpFailure
        ? this.#service.exceptionOf(error, `Direct Deposit request failed for ${call}`)
        : error;
    }
  }
}

/**
 * Encoding keeps the id within one path segment: 'a/b c' becomes 'a%2Fb%20c', where a bare slash
 * would lead to another path.
 */
const userPath = (userId: string) => `/partner/users/${encodeURIComponent(userId)}`;
