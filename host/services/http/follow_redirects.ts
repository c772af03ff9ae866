import type { IncomingMessage } from 'node:http';
import { HttpFailure, isUnsent } from '#/platform/http/http_client';
import type { HttpConnections } from './http_connections';
import type { WireRequest } from './wire_request';

const mostRedirects = 5;
const redirectStatuses = new Set([301, 302, 303, 307, 308]);
/** All that another site learns of the first request: keys and logins travel in headers of many names. */
const openHeaders = new Set(['accept', 'accept-encoding', 'accept-language', 'range', 'user-agent']);

/** Sends the request and those that its redirects ask for. */
export async function followRedirects(
  connections: HttpConnections,
  request: WireRequest,
  signal: AbortSignal,
): Promise<{ readonly response: IncomingMessage; readonly url: URL }> {
  let response = await connections.send(request, signal);
  let current = request;
  for (let count = 1; isRedirect(current, response); count += 1) {
    response.resume();
    if (count > mostRedirects) {
      throw new HttpFailure('other', `more than ${mostRedirects} redirects`);
    }
    current = redirected(current, response.headersDistinct.location);
    try {
      response = await connections.send(current, signal);
    } catch (error) {
      throw afterFirstRequest(error);
    }
  }
  return { response, url: current.url };
}

/** A request with a body is never sent again: a payment must not be made twice. */
function isRedirect({ method }: WireRequest, { statusCode = 0, headers }: IncomingMessage): boolean {
  const repeatable = method === 'GET' || method === 'HEAD';
  return (
    redirectStatuses.has(statusCode) && headers.location !== undefined && (repeatable || statusCode === 303)
  );
}

function redirected(request: WireRequest, [location = '', ...others]: readonly string[] = []): WireRequest {
  const url = URL.canParse(location, request.url) ? new URL(location, request.url) : null;
  if (!url || others.length > 0 || !/^https?:$/.test(url.protocol)) {
    throw new HttpFailure('other', 'a redirect without a usable address');
  }
  if (request.url.protocol === 'https:' && url.protocol === 'http:') {
    throw new HttpFailure('other', 'a redirect that leaves the protected connection');
  }
  const sameSite = url.origin === request.url.origin;
  const headers = Object.entries(request.headers).filter(([name]) =>
    sameSite ? !name.startsWith('content-') : openHeaders.has(name),
  );
  return {
    ...request,
    url,
    method: request.method === 'HEAD' ? 'HEAD' : 'GET',
    headers: Object.fromEntries(headers),
    body: null,
  };
}

/** The first request has arrived, so that no kind may say that nothing went out. */
function afterFirstRequest(error: unknown): unknown {
  return error instanceof HttpFailure && isUnsent(error)
    ? new HttpFailure('other', `after a redirect: ${error.message}`)
    : error;
}
