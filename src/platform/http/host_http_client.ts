import { hostRequest, isStream } from './host_request';
import { HttpCall } from './http_call';
import {
  type HttpClient,
  type HttpClientFactory,
  type HttpClientOptions,
  HttpFailure,
  type HttpRequest,
  type HttpResponse,
} from './http_client';
import type { HttpHost, HttpHostHead, HttpHostRequest } from './http_host';

/** How much is read of a refusal when the answer was wanted as a stream. */
const longestRefusal = 1024 * 1024;
const usualWholeTimeout = 60_000;

/** Clients whose requests the host sends. */
export function hostHttpClients(host: HttpHost): HttpClientFactory {
  return (options = {}) => new HostHttpClient(host, options);
}

class HostHttpClient implements HttpClient {
  readonly #host: HttpHost;
  readonly #options: HttpClientOptions;
  readonly #closed = new AbortController();

  constructor(host: HttpHost, options: HttpClientOptions) {
    this.#host = host;
    this.#options = options;
  }

  async send(request: HttpRequest): Promise<HttpResponse> {
    const response = await this.sendForBytes(request);
    return { ...response, body: textOf(response.body) };
  }

  async sendForBytes(request: HttpRequest): Promise<HttpResponse<Uint8Array>> {
    const call = this.#call(request);
    try {
      const response = await this.#start(call, request, (wire) => this.#host.send(call.id, wire));
      if (!this.#accepts(request, response.status)) {
        throw refusal(response, response.body);
      }
      return response;
    } finally {
      call.end();
    }
  }

  async sendForStream(request: HttpRequest): Promise<HttpResponse<AsyncIterable<Uint8Array>>> {
    const call = this.#call(request);
    try {
      const head = await this.#start(call, request, (wire) => this.#host.open(call.id, wire));
      if (!this.#accepts(request, head.status)) {
        throw refusal(head, await beginningOf(call.chunks(), longestRefusal));
      }
      return { ...head, body: call.chunks() };
    } catch (error) {
      call.end();
      throw error;
    }
  }

  close(): void {
    this.#closed.abort('the client was closed');
  }

  #call({ signal, wholeTimeout = this.#options.wholeTimeout ?? usualWholeTimeout }: HttpRequest): HttpCall {
    // A signal of its own for each call: a client may have any number of them under way.
    const ends = AbortSignal.any([this.#closed.signal, ...(signal ? [signal] : [])]);
    return new HttpCall(this.#host, ends, wholeTimeout);
  }

  #start<T>(call: HttpCall, request: HttpRequest, start: (wire: HttpHostRequest) => Promise<T>): Promise<T> {
    const answer = start(hostRequest(this.#options, request));
    if (isStream(request.body)) {
      void call.sendBody(request.body);
    }
    return call.result(answer);
  }

  #accepts({ acceptStatus }: HttpRequest, status: number): boolean {
    const accepts = acceptStatus ?? this.#options.acceptStatus;
    return accepts ? accepts(status) : status >= 200 && status < 300;
  }
}

function refusal({ status, headers }: HttpHostHead, body: Uint8Array): HttpFailure {
  return new HttpFailure('badResponse', `HTTP ${status}`, status, headers, textOf(body));
}

/** UTF-8 without its byte order mark; damaged bytes become replacement characters. */
function textOf(bytes: Uint8Array): string {
  return new TextDecoder().decode(bytes);
}

async function beginningOf(chunks: AsyncIterable<Uint8Array>, limit: number): Promise<Uint8Array> {
  const beginning = new Uint8Array(limit);
  let size = 0;
  for await (const chunk of chunks) {
    const part = chunk.subarray(0, limit - size);
    beginning.set(part, size);
    size += part.length;
    if (size === limit) {
      break;
    }
  }
  return beginning.subarray(0, size);
}
