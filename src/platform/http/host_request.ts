import { type HttpClientOptions, HttpFailure, type HttpHeaders, type HttpRequest } from './http_client';
import type { HttpHostRequest } from './http_host';

const usualLargestAnswer = 8 * 1024 * 1024;

/** The request as the host gets it: its own settings go before those of the client. */
export function hostRequest(client: HttpClientOptions, request: HttpRequest): HttpHostRequest {
  const { body = null } = request;
  return {
    method: request.method ?? 'GET',
    url: fullAddress(client.baseUrl ?? '', request),
    headers: { ...lowerCased(client.headers), ...lowerCased(request.headers) },
    body: typeof body === 'string' ? new TextEncoder().encode(body) : isStream(body) ? 'streamed' : body,
    connectTimeout: request.connectTimeout ?? client.connectTimeout ?? null,
    sendTimeout: request.sendTimeout ?? client.sendTimeout ?? null,
    receiveTimeout: request.receiveTimeout ?? client.receiveTimeout ?? null,
    largestAnswer: request.largestAnswer ?? client.largestAnswer ?? usualLargestAnswer,
    followRedirects: request.followRedirects ?? client.followRedirects ?? true,
    addressFamily: request.addressFamily ?? client.addressFamily ?? null,
  };
}

export function isStream(body: HttpRequest['body']): body is AsyncIterable<Uint8Array> {
  return typeof body === 'object' && body !== null && Symbol.asyncIterator in body;
}

/** "https://host/api/" and "/price" give "https://host/api/price". */
function fullAddress(baseUrl: string, { url, query = {} }: HttpRequest): string {
  const base = url.startsWith('/') ? baseUrl.replace(/\/$/, '') : baseUrl;
  const text = /^https?:/i.test(url) ? url : base + url;
  if (!/^https?:/i.test(text) || !URL.canParse(text)) {
    // The address stays out of the message: it may carry a key.
    throw new HttpFailure('other', 'not a web address');
  }
  const address = new URL(text);
  const added = new URLSearchParams();
  for (const [name, value] of Object.entries(query)) {
    if (value !== null) {
      added.append(name, String(value));
    }
  }
  // What the address brought along stays as it was written.
  address.search = [address.search.slice(1), added.toString()].filter(Boolean).join('&');
  return address.href;
}

function lowerCased(headers: HttpHeaders = {}): HttpHeaders {
  return Object.fromEntries(Object.entries(headers).map(([name, value]) => [name.toLowerCase(), value]));
}
