/*
 * Forwards HTTP requests to a daemon on a local port and streams the answers back. Orders at the
 * root are handled first and never reach the daemon. Other requests can instead be turned away,
 * answered wrongly or kept waiting, depending on the inherited switches.
 */
import {
  request as ask,
  createServer,
  type IncomingMessage,
  type Server,
  type ServerResponse,
} from 'node:http';
import { pipeline } from 'node:stream';
import { text } from 'node:stream/consumers';
import { drip, LocalServer } from '../servers/local_server';

/** Answers a text at the node's root, where no wallet asks anything. */
type TakeOrder = (order: string) => Promise<string>;

/** Stands before a daemon and passes on what wallets ask, unless something is to be wrong with it. */
export class MoneroPracticeNode extends LocalServer {
  protected readonly plainScheme = 'http';
  protected readonly secureScheme = 'https';
  readonly #daemonPort: number;
  readonly #takeOrder: TakeOrder;
  #underWay = 0;

  constructor(daemonPort: number, takeOrder: TakeOrder) {
    super();
    this.#daemonPort = daemonPort;
    this.#takeOrder = takeOrder;
  }

  protected createServer(): Server {
    return createServer((request, response) => {
      this.#underWay += 1;
      // "close" comes after a finished answer and after a broken connection alike, so the count
      // falls in both cases.
      response.once('close', () => {
        this.#underWay -= 1;
      });
      void this.#respond(request, response);
    });
  }

  async #respond(request: IncomingMessage, response: ServerResponse): Promise<void> {
    if (request.url === '/') {
      response.end(await this.#takeOrder(await text(request)));
      return;
    }
    // The count includes this request, so more than 1 means that another is still open.
    if (this.isLimited && this.#underWay > 1) {
      response.writeHead(429).end();
      return;
    }
    // An empty text that comes back unchanged means that nothing is to be wrong; any other text is
    // sent in place of the daemon's answer.
    const wrongAnswer = await this.reply('');
    if (this.isEndless) {
      await drip(response);
    } else if (wrongAnswer === '') {
      this.#passOn(request, response);
    } else {
      response.end(wrongAnswer);
    }
  }

  #passOn(request: IncomingMessage, response: ServerResponse): void {
    const { headers, method, url: path } = request;
    // `agent: false` gives each request a connection of its own.
    const asked = ask({ port: this.#daemonPort, method, path, headers, agent: false }, (answer) => {
      response.writeHead(answer.statusCode ?? 0, answer.headers);
      pipeline(answer, response, () => {});
    });
    // Without a listener, a daemon that can't be reached would end the whole process; this way
    // only the wallet's connection breaks.
    asked.on('error', () => response.destroy());
    // The body must still be unread here, which is why only the branch for orders reads it as
    // text.
    request.pipe(asked);
  }
}
