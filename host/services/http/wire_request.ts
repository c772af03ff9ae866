import type { HttpHostRequest } from '#/platform/http/http_host';

/** One request as it goes over a connection, redirects apart. */
export interface WireRequest
  extends Omit<HttpHostRequest, 'url' | 'body' | 'followRedirects' | 'largestAnswer'> {
  readonly url: URL;
  readonly body: AsyncIterable<Uint8Array> | null;
}
