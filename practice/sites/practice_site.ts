import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import { createServer as createSecureServer } from 'node:https';
import { LocalServer } from '../servers/local_server';
import { bundlePageScript } from './bundle_page_script';
import app from './pages/app.html?raw';
import hostile from './pages/hostile.html?raw';
import index from './pages/index.html?raw';
import inner from './pages/inner.html?raw';
import order from './pages/order.html?raw';
import requests from './pages/requests.html?raw';
import shop from './pages/shop.html?raw';
import styles from './pages/styles.html?raw';
import zano from './pages/zano.html?raw';
import { readStrangersFile } from './read_strangers_file';

const appPage = (name: string, title: string) =>
  app.replaceAll('Web app', title).replace('/app.js', `/${name}.js`);

const pages: Readonly<Record<string, string>> = {
  '/': index,
  '/ethereum': appPage('ethereum', 'Ethereum market'),
  '/solana': appPage('solana', 'Solana market'),
  '/tron': appPage('tron', 'Tron market'),
  '/hostile': hostile,
  '/hostile/ethereum': appPage('hostile_ethereum', 'You have won'),
  '/hostile/solana': appPage('hostile_solana', 'You have won'),
  '/hostile/tron': appPage('hostile_tron', 'You have won'),
  '/inner': inner,
  '/order': order,
  '/requests': requests,
  '/shop': shop,
  '/zano': zano,
};

/** Each is built when it is first asked for. */
const scripts: readonly string[] = [
  'zano',
  'ethereum',
  'solana',
  'tron',
  'hostile_ethereum',
  'hostile_solana',
  'hostile_tron',
];

/**
 * Web pages of strangers. Two of these servers are two sites, and so are "localhost" and "127.0.0.1":
 *
 * - "/shop" has what people do on a page, with a frame of another site in it;
 * - "/order" counts what is ordered there, and is made for computers;
 * - "/zano", "/ethereum", "/solana" and "/tron" are web apps as others write them for such wallets. The last three ask
 *   the node that "#node=…" names, and have a button for each call of the usual libraries;
 * - "/requests" has a button for each thing that a web app for Zano can ask;
 * - "/stranger/" is a whole web app for Ethereum, as others have published it;
 * - "/hostile" tries what people must be kept from, and "/hostile/ethereum", "/hostile/solana" and "/hostile/tron" what
 *   wallets of these chains must be kept from.
 */
export class PracticeSite extends LocalServer {
  protected readonly plainScheme = 'http';
  protected readonly secureScheme = 'https';
  #orders = 0;

  /** What a page is called in the address bar. */
  page(path: string, host = 'localhost'): string {
    return `${this.url.replace('127.0.0.1', host)}${path}`;
  }

  protected createServer(): Server {
    const listener = (request: IncomingMessage, response: ServerResponse) =>
      void this.#respond(request, response);
    return this.certificate ? createSecureServer(this.certificate, listener) : createServer(listener);
  }

  async #respond(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const { pathname } = new URL(request.url ?? '/', this.url);
    this.requests.push(request.url ?? '/');
    const page = pages[pathname];
    if (page) {
      // Whoever comes again is known again.
      const visits = Number(/visits=(\d+)/.exec(request.headers.cookie ?? '')?.[1] ?? 0) + 1;
      response.setHeader('set-cookie', `visits=${visits}; Max-Age=999999`);
      if (request.method === 'POST') {
        this.#orders += 1;
        response.setHeader('cache-control', 'no-store'); // As most shops have it.
      }
      const whole = page.replace('<!-- styles -->', styles).replace('<!-- orders -->', `${this.#orders}`);
      const text = await this.reply(whole);
      response.setHeader('content-type', 'text/html; charset=utf-8').end(text);
      return;
    }
    const script = scripts.find((name) => pathname === `/${name}.js`);
    if (script) {
      const code = await bundlePageScript(`practice/sites/pages/${script}.ts`);
      response.setHeader('content-type', 'text/javascript').end(await this.reply(code));
      return;
    }
    const file = await readStrangersFile(pathname);
    if (file) {
      response.writeHead(200, file.headers).end(file.content);
      return;
    }
    switch (pathname) {
      case '/api/auth': {
        const { data } = JSON.parse(Buffer.concat(await request.toArray()).toString());
        const answer = data.signature
          ? { success: true, data: { token: 'practice' } }
          : { success: false, error: 'There is no signature' };
        response.setHeader('content-type', 'application/json').end(await this.reply(JSON.stringify(answer)));
        break;
      }
      case '/paid':
        response.writeHead(302, { location: 'shop-app://paid' }).end();
        break;
      case '/bill':
        response.writeHead(200, { 'content-disposition': 'attachment; filename=bill.pdf' }).end('%PDF');
        break;
      case '/login':
        response.writeHead(401, { 'www-authenticate': 'Basic realm="Shop"' }).end();
        break;
      case '/blank':
        // It has come, and shows nothing until its script has.
        response.setHeader('content-type', 'text/html').end('<script src="/never"></script>Your bank');
        break;
      case '/turns.js':
        // Never rests by itself. A site can keep such a script running for all its pages.
        response
          .setHeader('content-type', 'text/javascript')
          .end("const told = new BroadcastChannel('turns'); setInterval(() => told.postMessage(0), 10);");
        break;
      case '/relay.js':
        // A service worker through which all goes that its site's pages ask for.
        response
          .setHeader('content-type', 'text/javascript')
          .end("addEventListener('fetch', (event) => event.respondWith(fetch(event.request)));");
        break;
      case '/never':
        break; // It takes the request and keeps it.
      default:
        response.writeHead(404).end();
    }
  }
}
