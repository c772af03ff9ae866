import { HttpFailure, type HttpHeaders } from '#/platform/http/http_client';
import type { HttpHostHead, HttpHostRequest, HttpHostResponse } from '#/platform/http/http_host';
import { BodyReader, tooLarge } from './body_reader';
import { followRedirects } from './follow_redirects';
import type { HttpConnections } from './http_connections';
import type { WireRequest } from './wire_request';

/** An answer that is not streamed goes to the page in one message, which holds no more. */
const largestMessage = 32 * 1024 * 1024;
const largestPiece = 64 * 1024;

/** Some public services refuse a request that names no program. */
const ownHeaders: HttpHeaders = { 'accept-encoding': 'gzip', 'user-agent': 'rivevir-ovuvor' };

/** One request of the page, until the last byte of its answer or until `end`. */
export class PageRequest {
  readonly #connections: HttpConnections;
  readonly #request: HttpHostRequest;
  readonly #abort = new AbortController();
  /** Takes the pieces of a streamed request, each when the network is ready for it. */
  readonly #upload = new TransformStream<Uint8Array, Uint8Array>();
  readonly #uploadWriter = this.#upload.writable.getWriter();
  #body: BodyReader | null = null;
  #received = 0;

  constructor(connections: HttpConnections, request: HttpHostRequest) {
    this.#connections = connections;
    this.#request = request;
  }

  async open(): Promise<HttpHostHead> {
    return (await this.#open()).head;
  }

  async send(): Promise<HttpHostResponse> {
    const { head, body } = await this.#open();
    return { ...head, body: await body.all(Math.min(this.#request.largestAnswer, largestMessage)) };
  }

  async read(): Promise<Uint8Array | null> {
    const piece = (await this.#body?.next()) ?? null;
    this.#received += piece?.length ?? 0;
    if (this.#received > this.#request.largestAnswer) {
      throw tooLarge(this.#request.largestAnswer);
    }
    return piece;
  }

  async write(bytes: Uint8Array | null): Promise<boolean> {
    try {
      await (bytes === null ? this.#uploadWriter.close() : this.#uploadWriter.write(bytes));
      return true;
    } catch {
      // The answer or a failure came first; the page learns it from the request itself.
      return false;
    }
  }

  end(reason: string): void {
    const failure = new HttpFailure('cancelled', reason);
    this.#abort.abort(failure);
    void this.#uploadWriter.abort(failure);
  }

  async #open(): Promise<{ readonly head: HttpHostHead; readonly body: BodyReader }> {
    const { signal } = this.#abort;
    const request = this.#wireRequest();
    const { response, url } = this.#request.followRedirects
      ? await followRedirects(this.#connections, request, signal)
      : { response: await this.#connections.send(request, signal), url: request.url };
    const body = new BodyReader(response, request.receiveTimeout);
    this.#body = body;
    return { head: { status: response.statusCode ?? 0, headers: body.headers, url: url.href }, body };
  }

  #wireRequest(): WireRequest {
    const { body, url, headers, ...rest } = this.#request;
    return {
      ...rest,
      url: new URL(url),
      headers: { ...ownHeaders, ...headers, ...framing(this.#request) },
      body: body === 'streamed' ? this.#upload.readable : body && pieces(body),
    };
  }
}

/** Said for every method, because Node's client would send the body of some without telling where it ends. */
function framing({ body, headers }: HttpHostRequest): HttpHeaders {
  if (body instanceof Uint8Array) {
    return { 'content-length': String(body.length) };
  }
  return body === 'streamed' && !headers['content-length'] ? { 'transfer-encoding': 'chunked' } : {};
}

async function* pieces(bytes: Uint8Array): AsyncGenerator<Uint8Array> {
  for (let start = 0; start < bytes.length; start += largestPiece) {
    yield bytes.subarray(start, start + largestPiece);
  }
}
