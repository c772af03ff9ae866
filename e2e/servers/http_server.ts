/*
 * Turns each HTTP request into one call of `answer`, which subclasses supply, and sends the value
 * back as JSON. It speaks TLS when there is a certificate and plain HTTP otherwise.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import { createServer as createSecureServer } from 'node:https';
import type { Server } from 'node:net';
import { writeJson } from '#/core/utils/write_json';
import { LocalServer } from './local_server';

export abstract class HttpServer extends LocalServer {
  protected readonly plainScheme = 'http';
  protected readonly secureScheme = 'https';

  /** The value that goes out as JSON, or a promise of it. Undefined: there is nothing at this address. */
  protected abstract answer(url: URL, body: string): unknown;

  protected createServer(): Server {
    const listener = (request: IncomingMessage, response: ServerResponse) =>
      void this.#respond(request, response);
    return this.certificate ? createSecureServer(this.certificate, listener) : createServer(listener);
  }

  /**
   * The body is read to its end before `answer` runs. `request.url` holds no host, so it is
   * resolved against the server's own address. Undefined becomes a 404 with an empty text, which
   * passes through `reply` like any other.
   */
  async #respond(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const body = Buffer.concat(await request.toArray()).toString();
    const url = new URL(request.url ?? '/', this.url);
    const value = await this.answer(url, body);
    const text = await this.reply(value === undefined ? '' : writeJson(value));
    response.writeHead(value === undefined ? 404 : 200, { 'Content-Type': 'application/json' }).end(text);
  }
}
