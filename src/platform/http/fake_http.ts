import { hostHttpClients } from './host_http_client';
import { type HttpClientFactory, HttpFailure, type HttpHeaders } from './http_client';
import type { HttpHost, HttpHostRequest, HttpHostResponse } from './http_host';

export interface FakeRequest extends Omit<HttpHostRequest, 'body'> {
  readonly body: string;
}

export interface FakeResponse {
  /** Default: 200. */
  readonly status?: number;
  readonly headers?: HttpHeaders;
  readonly body?: string | Uint8Array;
}

/** All servers in one function, which throws an `HttpFailure` for one that can't be reached. */
export class FakeHttp {
  readonly requests: FakeRequest[] = [];
  readonly clients: HttpClientFactory;

  constructor(answer: (request: FakeRequest) => FakeResponse | Promise<FakeResponse>) {
    const host = new FakeHttpHost((request) => {
      this.requests.push(request);
      return answer(request);
    });
    this.clients = hostHttpClients(host);
  }
}

class FakeHttpHost implements HttpHost {
  readonly #answer: (request: FakeRequest) => FakeResponse | Promise<FakeResponse>;
  readonly #cancels = new Map<number, () => void>();
  readonly #uploads = new Map<number, WritableStreamDefaultWriter<Uint8Array>>();
  readonly #bodies = new Map<number, Uint8Array>();

  constructor(answer: (request: FakeRequest) => FakeResponse | Promise<FakeResponse>) {
    this.#answer = answer;
  }

  send(id: number, request: HttpHostRequest): Promise<HttpHostResponse> {
    const cancelled = new Promise<never>((_, reject) => {
      this.#cancels.set(id, () => reject(new HttpFailure('cancelled', 'cancelled')));
    });
    return Promise.race([this.#respond(id, request), cancelled]);
  }

  async open(id: number, request: HttpHostRequest) {
    const { body, ...head } = await this.send(id, request);
    this.#bodies.set(id, body);
    return head;
  }

  async read(id: number): Promise<Uint8Array | null> {
    const body = this.#bodies.get(id);
    this.#bodies.delete(id);
    return body ?? null;
  }

  async write(id: number, bytes: Uint8Array | null): Promise<boolean> {
    const upload = this.#uploads.get(id);
    await (bytes ? upload?.write(bytes) : upload?.close());
    return true;
  }

  async cancel(id: number): Promise<void> {
    this.#cancels.get(id)?.();
    this.#cancels.delete(id);
    this.#bodies.delete(id);
  }

  async #respond(id: number, request: HttpHostRequest): Promise<HttpHostResponse> {
    let sent: BodyInit | null = request.body as BodyInit | null;
    if (request.body === 'streamed') {
      const upload = new TransformStream<Uint8Array, Uint8Array>();
      this.#uploads.set(id, upload.writable.getWriter());
      sent = upload.readable as BodyInit;
    }
    const {
      status = 200,
      headers = {},
      body = '',
    } = await this.#answer({
      ...request,
      body: await new Response(sent).text(),
    });
    const bytes = typeof body === 'string' ? new TextEncoder().encode(body) : body;
    if (bytes.length > request.largestAnswer) {
      throw new HttpFailure('other', `the answer is larger than ${request.largestAnswer} bytes`);
    }
    return { status, headers, url: request.url, body: bytes };
  }
}
