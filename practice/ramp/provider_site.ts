import type { IncomingMessage, Server, ServerResponse } from 'node:http';
import { createServer } from 'node:https';
import { createCertificateAuthority, type IssuedCertificate } from '../../host/testing/certificate_authority';
import { browserFlagsTo } from '../servers/browser_flags_to';
import { LocalServer } from '../servers/local_server';
import styles from '../sites/pages/styles.html?raw';
import bank from './pages/bank.html?raw';
import hostile from './pages/hostile.html?raw';
import order from './pages/order.html?raw';
import { providerDomain } from './provider_domain';
import type { RampDesk } from './ramp_desk';

const pages: Readonly<Record<string, string>> = { '/': order, '/bank': bank, '/hostile': hostile };
/** The second one only ends with MoonPay's letters, and the hostile page's partner lies there. */
const names = [`*.${providerDomain}`, `not${providerDomain}`];

/**
 * MoonPay's own pages, where people agree and pay. All names below `providerDomain` lead here, in a browser that is
 * started with `browserFlags`:
 *
 * - "/" is the page of an order, with a check of the ID and a bank in a window of its own;
 * - "/hostile" tries what people must be kept from.
 */
export class ProviderSite extends LocalServer {
  protected readonly plainScheme = 'http';
  protected readonly secureScheme = 'https';
  /** What the way back says instead of the truth. */
  falseReturn: Readonly<Record<string, string>> = {};
  readonly #desk: RampDesk;
  readonly #identity: IssuedCertificate;

  constructor(desk: RampDesk) {
    const identity = createCertificateAuthority().issue(names);
    super(identity);
    this.#identity = identity;
    this.#desk = desk;
  }

  /** For a browser that has to find it, and to trust it. */
  get browserFlags(): readonly string[] {
    return browserFlagsTo(this.address, names, this.#identity);
  }

  protected createServer(): Server {
    return createServer(this.#identity, (request, response) => void this.#respond(request, response));
  }

  async #respond(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const { pathname, searchParams } = new URL(request.url ?? '/', this.url);
    this.requests.push(pathname);
    const html = pages[pathname];
    if (html) {
      const text = await this.reply(html.replace('<!-- styles -->', styles));
      response.setHeader('content-type', 'text/html; charset=utf-8').end(text);
      return;
    }
    const page = pathname === '/agree' ? this.#desk.page(searchParams.get('order') ?? '') : null;
    if (!page) {
      response.writeHead(404).end();
      return;
    }
    const back = new URL(this.#desk.agree(page, { isPaid: searchParams.get('paid') === 'yes' }));
    for (const [name, value] of Object.entries(this.falseReturn)) {
      back.searchParams.set(name, value);
    }
    response.end(await this.reply(`${back}`));
  }
}
