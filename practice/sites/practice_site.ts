import { createServer } from 'node:http';
import { type Listening, listening } from '../../host/testing/listening';
import hostile from './practice_site/hostile.html?raw';
import inner from './practice_site/inner.html?raw';
import shop from './practice_site/shop.html?raw';

const pages: Readonly<Record<string, string>> = { '/shop': shop, '/inner': inner, '/hostile': hostile };

/** Pages of strangers: "/shop" has what people do on one, "/hostile" what they must be kept from. */
export async function servePracticeSite(port?: number): Promise<Listening> {
  const server = createServer((request, response) => {
    if (request.url === '/paid') {
      response.writeHead(302, { location: 'shop-app://paid' }).end();
      return;
    }
    if (request.url === '/login') {
      response.writeHead(401, { 'www-authenticate': 'Basic realm="Shop"' }).end();
      return;
    }
    const page = pages[new URL(request.url ?? '/', 'http://site').pathname];
    if (!page) {
      response.writeHead(404).end();
      return;
    }
    const visits = Number(/visits=(\d+)/.exec(request.headers.cookie ?? '')?.[1] ?? 0) + 1;
    response.setHeader('set-cookie', `visits=${visits}; Max-Age=999999`);
    response.setHeader('content-type', 'text/html; charset=utf-8').end(page);
  });
  return listening(server, port);
}
