/*
 * Sends the three ramp calls to the proxy through one shared JSON service and hands back the
 * answer as an unchecked JSON object. Each public method builds its request and passes it to
 * `#ask`, which insists on an object and leaves the sending to `#send`. There, refusals become
 * `RampServerException`, with the proxy's own code if it gave one; other errors pass through for
 * the caller to sort.
 */
import { ServerException } from '#/core/error/exceptions';
import { JsonService, type JsonServiceAnswer, posted } from '#/core/network/json_service';
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { parseJsonOrNull } from '#/core/utils/parse_json_or_null';
import { type HttpClientFactory, HttpFailure, type HttpRequest } from '#/platform/http/http_client';
import { token } from '#/toolkit/locator';
import type { RampFlow } from '../domain/ramp_flow';
import type { IpAttestation } from './ip_observer_client';
import { RampServerException } from './ramp_server_exception';

/** What the proxy needs to have a page made. */
export interface RampUrlRequest {
  readonly flow: RampFlow;
  readonly currencyCode: string;
  readonly walletAddress: string;
  readonly fiat: string;
  readonly amount: string;
  readonly externalTransactionId: string;
  /** Left out: nobody has told from where the user comes. */
  readonly ipAttestation?: IpAttestation;
}

/** Asks the proxy before MoonPay. Gives its JSON as it comes. */
export class RampProxyClient {
  readonly #service: JsonService;

  constructor(clients: HttpClientFactory, baseUrl: string) {
    this.#service = new JsonService(clients, baseUrl, {
      name: 'Ramp',
      notConfigured: 'Ramp proxy URL is not configured',
      unreachable: 'Could not reach the ramp service',
      timedOut: 'The ramp service timed out',
      refused: 'Ramp request failed',
    });
  }

  fetchConfig(fiat: string): Promise<JsonObject> {
    return this.#ask('config', { url: '/ramp/moonpay/config', query: { fiat } });
  }

  createUrl(request: RampUrlRequest): Promise<JsonObject> {
    return this.#ask('url', posted('/ramp/moonpay/url', request));
  }

  fetchOrder(orderId: string, flow: RampFlow): Promise<JsonObject> {
    // The id is one path segment: "a/b c" becomes "a%2Fb%20c", so a slash in it can't lead to
    // another path.
    const url = `/ramp/moonpay/orders/${encodeURIComponent(orderId)}`;
    return this.#ask('order', { url, query: { flow } });
  }

  async #ask(call: string, request: HttpRequest): Promise<JsonObject> {
    const { body, status } = await this.#send(call, request);
    // A list with status 200 ends here too, and the exception then carries that 200.
    if (!isJsonObject(body)) {
      throw new RampServerException(`Ramp ${call} returned a non-object body`, status);
    }
    return body;
  }

  async #send(call: string, request: HttpRequest): Promise<JsonServiceAnswer> {
    try {
      return await this.#service.send(call, request);
    } catch (error) {
      // An `HttpFailure` is first put into the service's own terms; whatever else was thrown stays
      // as it is.
      const exception = error instanceof HttpFailure ? this.#service.exceptionOf(error) : error;
      if (exception instanceof ServerException) {
        // The code is read from the body of the original failure, so `error` is asked here and not
        // `exception`.
        const code = error instanceof HttpFailure ? codeIn(error.body) : null;
        throw new RampServerException(exception.message, exception.statusCode, code);
      }
      throw exception;
    }
  }
}

export const rampProxyClientToken = token<RampProxyClient>('RampProxyClient');

function codeIn(body: string | null): string | null {
  const json = parseJsonOrNull(body ?? '');
  // An empty code counts as none, so that a caller's `??` can put its default in place.
  return isJsonObject(json) && typeof json.code === 'string' ? json.code || null : null;
}
