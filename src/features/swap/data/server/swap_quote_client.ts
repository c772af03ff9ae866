import { ServerException } from '#/core/error/exceptions';
import { BroadcastUncertainException } from '#/core/error/transaction_errors';
import { JsonService, posted } from '#/core/network/json_service';
import { mayHaveArrived } from '#/core/wallet/may_have_arrived';
import { type HttpClientFactory, HttpFailure } from '#/platform/http/http_client';
import {
  payloadOf,
  readAcceptance,
  readDollarPairs,
  readOffer,
  readOtherPairs,
  type SwapAcceptance,
  type SwapOffer,
} from './read_server_answers';
import type { WireAcceptance, WireDollarPair, WireOfferRequest, WireOtherPair } from './swap_server_wire';

/** Asks the server that is the other side of swaps within Zano. */
export class SwapQuoteClient {
  readonly #service: JsonService;

  constructor(clients: HttpClientFactory, baseUrl: string) {
    this.#service = new JsonService(clients, baseUrl, {
      name: 'Swap',
      notConfigured: 'Swap server URL is not configured (set TD_SWAP_SERVER_URL)',
      unreachable: 'Could not reach the swap server',
      timedOut: 'Swap server timed out',
      refused: 'Swap server request failed',
    });
  }

  async getPossibleSwaps(): Promise<readonly WireDollarPair[]> {
    return readDollarPairs(await this.#ask('get-possible-swaps'));
  }

  async getPossibleOtherSwaps(): Promise<readonly WireOtherPair[]> {
    return readOtherPairs(await this.#ask('get-possible-other-swaps'));
  }

  /** For pairs with tdUSD. */
  async fetchQuote(wanted: WireOfferRequest): Promise<SwapOffer> {
    return readOffer(await this.#ask('request-swap-offer', wanted));
  }

  async fetchOtherQuote(wanted: WireOfferRequest): Promise<SwapOffer> {
    return readOffer(await this.#ask('request-other-swap-offer', wanted));
  }

  /**
   * The server ends the transaction and sends it. Throws a `BroadcastUncertainException` unless it says that it has not:
   * then the swap may be done, and another proposal would be a second one.
   */
  async acceptSwapOffer(acceptance: WireAcceptance): Promise<SwapAcceptance> {
    const call = 'accept-swap-offer';
    try {
      return readAcceptance(payloadOf(call, await this.#service.send(call, posted(`/${call}`, acceptance))));
    } catch (error) {
      if (!isRefusal(error)) {
        throw new BroadcastUncertainException(`${call}: ${error}`);
      }
      throw error instanceof HttpFailure ? this.#service.exceptionOf(error) : error;
    }
  }

  async #ask(call: string, question?: WireOfferRequest): Promise<unknown> {
    const url = `/${call}`;
    const request = question ? posted(url, question) : { url };
    return payloadOf(call, await this.#service.ask(call, request));
  }
}

/** The server has said that it does nothing, or was never asked. "202" in an answer is no such word. */
function isRefusal(error: unknown): boolean {
  if (error instanceof HttpFailure) {
    return !mayHaveArrived(error);
  }
  const status = error instanceof ServerException ? (error.statusCode ?? 400) : 500;
  return status >= 400 && status < 500;
}
