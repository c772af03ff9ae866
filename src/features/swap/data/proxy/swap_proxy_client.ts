/*
 * Sends the five kinds of proxy request through one `JsonService` and checks that each answer is a
 * JSON object. The public methods differ in address and payload alone; `#ask` does the sending and
 * the check for all of them. Field contents are left to the parsers that the repository calls
 * next.
 */
import { JsonService, posted } from '#/core/network/json_service';
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import type { HttpClientFactory, HttpRequest } from '#/platform/http/http_client';
import { UnreadableAnswerException } from '../../domain/unreadable_answer_exception';
import type { SwapApiEndpoint } from './swap_api_endpoint';
import type { WireCreateOrder, WireQuotesQuery, WireStatusQuery } from './swap_proxy_wire';

/** Asks the proxy that stands before the outside providers. Gives its JSON as it comes. */
export class SwapProxyClient {
  readonly #service: JsonService;
  readonly #endpoint: SwapApiEndpoint;

  /**
   * `endpoint` holds addresses that already start with the proxy's URL, while `baseUrl` serves the
   * relative path of the currencies. Both must be built from the same URL, or the requests would
   * go to different places.
   */
  constructor(clients: HttpClientFactory, baseUrl: string, endpoint: SwapApiEndpoint) {
    this.#endpoint = endpoint;
    this.#service = new JsonService(clients, baseUrl, {
      name: 'Swap',
      notConfigured: 'Swap proxy URL is not configured',
      unreachable: 'Could not reach the swap service',
      timedOut: 'The swap service timed out',
      refused: 'Swap request failed',
    });
  }

  fetchProviders(): Promise<JsonObject> {
    return this.#ask('providers', { url: this.#endpoint.providers });
  }

  fetchCurrencies(): Promise<JsonObject> {
    // A relative path: this list lies directly under the base URL and not under the "desktop"
    // route.
    return this.#ask('currencies', { url: '/currencies' });
  }

  fetchQuotes(query: WireQuotesQuery): Promise<JsonObject> {
    return this.#ask('quotes', { url: this.#endpoint.quotes, query: { ...query } });
  }

  createOrder(order: WireCreateOrder): Promise<JsonObject> {
    return this.#ask('create', posted(this.#endpoint.create, order));
  }

  fetchStatus(query: WireStatusQuery): Promise<JsonObject> {
    return this.#ask('status', { url: this.#endpoint.status, query: { ...query } });
  }

  /**
   * `call` names the request to the service and in the error text. Errors of the service itself
   * pass through unchanged.
   */
  async #ask(call: string, request: HttpRequest): Promise<JsonObject> {
    const { body, status } = await this.#service.ask(call, request);
    // The parsers take their fields straight from the object, so a list, a text or null must be
    // stopped here. The HTTP status goes along with the exception.
    if (!isJsonObject(body)) {
      throw new UnreadableAnswerException(`Swap ${call} returned a non-object body`, status);
    }
    return body;
  }
}
