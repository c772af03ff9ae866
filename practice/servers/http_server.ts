import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import { createServer as createSecureServer } from 'node:https';
import type { Server } from 'node:net';
import { writeJson } from '#/core/utils/write_json';
import { drip, LocalServer } from './local_server';

/** What goes wrong with one kind of request. */
export interface HttpFault {
  /** It does the work, and the connection breaks before a word of the answer. */
  readonly losesAnswer?: boolean;
  /** It does the work, and says this instead of the truth. */
  readonly lie?: object;
  /** It does no work and answers with this status. */
  readonly status?: number;
  readonly headers?: Readonly<Record<string, string>>;
  readonly body?: string;
}

/** What `answer` gives for a request that it refuses. */
export class HttpRefusal {
  constructor(
    readonly status: number,
    readonly body?: object,
  ) {}
}

/** The answer to a browser that asks first what a page may do here. */
const mayAskAnything = { 'Access-Control-Allow-Headers': '*', 'Access-Control-Max-Age': '7200' };

/** More within a second are refused by one that is limited. */
const mostRequests = 20;

export abstract class HttpServer extends LocalServer {
  /** By the method or path that is asked for, as in `requests`. */
  faults: Readonly<Record<string, HttpFault>> = {};
  protected readonly plainScheme = 'http';
  protected readonly secureScheme = 'https';
  /** When the last requests came. */
  #times: readonly number[] = [];

  /** The value that goes out as JSON, or a promise of it. Undefined: there is nothing at this address. */
  protected abstract answer(url: URL, body: string, request: IncomingMessage): unknown;

  /** What a request asks for. */
  protected nameOf(url: URL, _body: string): string {
    return url.pathname;
  }

  protected createServer(): Server {
    const listener = async (request: IncomingMessage, response: ServerResponse) => {
      try {
        await this.#respond(request, response);
      } catch (error) {
        if (response.destroyed) {
          return; // A test that ends takes the chain away from under the last questions.
        }
        // Web pages may ask anything. A test still fails on what nobody foresaw.
        response.writeHead(500).end(`${error}`);
        throw error;
      }
    };
    return this.certificate ? createSecureServer(this.certificate, listener) : createServer(listener);
  }

  async #respond(request: IncomingMessage, response: ServerResponse): Promise<void> {
    // Web pages of any site may ask, as they may with public nodes.
    response.setHeader('Access-Control-Allow-Origin', '*');
    if (request.method === 'OPTIONS') {
      response.writeHead(204, mayAskAnything).end();
      return;
    }
    const body = Buffer.concat(await request.toArray()).toString();
    const url = new URL(request.url ?? '/', this.url);
    const { body: refusal, headers, lie, losesAnswer, status } = this.faults[this.nameOf(url, body)] ?? {};
    if (status) {
      response.writeHead(status, headers).end(refusal);
      return;
    }
    if (this.isLimited && this.#isTooMuch()) {
      response.writeHead(429).end('Too many requests');
      return;
    }
    const truth = await this.answer(url, body, request);
    const value = lie ?? truth;
    if (this.isEndless) {
      response.writeHead(200, { 'Content-Type': 'application/json' });
      await drip(response);
      return;
    }
    if (losesAnswer) {
      response.destroy();
      return;
    }
    if (value instanceof HttpRefusal) {
      const { body: reason, status: refused } = value;
      response.writeHead(refused, { 'Content-Type': 'application/json' }).end(reason && writeJson(reason));
      return;
    }
    const text = await this.reply(value === undefined ? '' : writeJson(value));
    response.writeHead(value === undefined ? 404 : 200, { 'Content-Type': 'application/json' }).end(text);
  }

  #isTooMuch(): boolean {
    const now = performance.now();
    this.#times = [...this.#times.filter((time) => time > now - 1_000), now];
    return this.#times.length > mostRequests;
  }
}
