import type { HttpHeaders } from './http_client';

export interface HttpHostRequest {
  readonly method: string;
  /** Absolute. */
  readonly url: string;
  readonly headers: HttpHeaders;
  /** "streamed": the bytes follow with `write`. */
  readonly body: Uint8Array | 'streamed' | null;
  readonly connectTimeout: number | null;
  readonly sendTimeout: number | null;
  readonly receiveTimeout: number | null;
  /** In bytes. */
  readonly largestAnswer: number;
  readonly followRedirects: boolean;
  readonly addressFamily: 4 | 6 | null;
}

export interface HttpHostHead {
  readonly status: number;
  readonly headers: HttpHeaders;
  readonly url: string;
}

export interface HttpHostResponse extends HttpHostHead {
  readonly body: Uint8Array;
}

/** `id` is the page's name for a request. Every status is an answer here. */
export interface HttpHost {
  send(id: number, request: HttpHostRequest): Promise<HttpHostResponse>;
  /** Resolves at the response head; the body is then fetched with `read`. */
  open(id: number, request: HttpHostRequest): Promise<HttpHostHead>;
  /** The next bytes of the response, or null after the last. */
  read(id: number): Promise<Uint8Array | null>;
  /** The next bytes of a streamed request, or null after the last. False: no more are wanted. */
  write(id: number, bytes: Uint8Array | null): Promise<boolean>;
  cancel(id: number): Promise<void>;
}
