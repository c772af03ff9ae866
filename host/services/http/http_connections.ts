import { Agent, type ClientRequestArgs, type IncomingMessage, request as startRequest } from 'node:http';
import type { Duplex } from 'node:stream';
import type { SecureContext } from 'node:tls';
import { HttpFailure, type HttpFailureKind } from '#/platform/http/http_client';
import { SocketFailure, type SocketFailureKind } from '#/platform/sockets/sockets';
import { openSocket, type SocketTarget } from '../network/open_socket';
import { TimeLimit } from '../network/time_limit';
import { sendBody } from './send_body';
import type { WireRequest } from './wire_request';

interface ConnectionArgs extends ClientRequestArgs {
  readonly target: SocketTarget;
}

/**
 * How long a connection waits for its next request. Short, because what is sent while the server closes the
 * connection is lost in doubt.
 */
const idleTime = 4_000;

const kinds: Readonly<Record<SocketFailureKind, HttpFailureKind>> = {
  timeout: 'connectTimeout',
  socket: 'connectionError',
  tls: 'connectionError',
  certificate: 'badCertificate',
};

class ConnectionAgent extends Agent {
  constructor() {
    super({ keepAlive: true, timeout: idleTime });
  }

  override createConnection(
    { target }: ConnectionArgs,
    done: (error: Error | null, socket?: Duplex) => void,
  ): Duplex {
    openSocket(target).then((socket) => done(null, socket), done);
    // Who calls "done" returns nothing. Node's types don't know that.
    return null as unknown as Duplex;
  }
}

/** Sends each request once, over a connection that waits from an earlier one or over a new one. */
export class HttpConnections {
  readonly #secureContext: SecureContext | undefined;
  readonly #agents = { plain: new ConnectionAgent(), tls: new ConnectionAgent() };
  #lastUse = 0;

  constructor(secureContext?: SecureContext) {
    this.#secureContext = secureContext;
  }

  /**
   * Resolves at the response head. "connectTimeout", "connectionError" and "badCertificate" come from opening a
   * connection only, so that nothing was written then.
   */
  async send(request: WireRequest, signal: AbortSignal): Promise<IncomingMessage> {
    this.#dropStale();
    try {
      return await this.#exchange(request, signal);
    } catch (error) {
      if (signal.aborted || error instanceof HttpFailure) {
        throw signal.aborted ? signal.reason : error;
      }
      const kind = error instanceof SocketFailure ? kinds[error.kind] : 'other';
      throw new HttpFailure(kind, (error as Error).message);
    }
  }

  close(): void {
    this.#agents.plain.destroy();
    this.#agents.tls.destroy();
  }

  #exchange(request: WireRequest, signal: AbortSignal): Promise<IncomingMessage> {
    const { receiveTimeout } = request;
    return new Promise((resolve, reject) => {
      const outgoing = startRequest(this.#connectionArgs(request, signal));
      const limit = new TimeLimit();
      const awaitAnswer = () =>
        limit.start(receiveTimeout, () =>
          outgoing.destroy(new HttpFailure('receiveTimeout', `no answer within ${receiveTimeout} ms`)),
        );
      outgoing.once('socket', () => void sendBody(outgoing, request));
      outgoing.once('finish', awaitAnswer);
      outgoing.once('response', (response) => {
        // It may come before the request's body is through.
        outgoing.off('finish', awaitAnswer);
        limit.stop();
        resolve(response);
      });
      outgoing.on('error', (error) => {
        limit.stop();
        reject(error);
      });
    });
  }

  #connectionArgs(request: WireRequest, signal: AbortSignal): ConnectionArgs {
    const { url, method, headers, addressFamily } = request;
    const tls = url.protocol === 'https:';
    const host = url.hostname.replace(/^\[(.*)\]$/, '$1');
    const port = Number(url.port) || (tls ? 443 : 80);
    return {
      agent: tls ? this.#agents.tls : this.#agents.plain,
      method,
      host,
      port,
      family: addressFamily ?? undefined,
      path: url.pathname + url.search,
      headers: { host: url.host, ...headers },
      signal,
      target: {
        host,
        port,
        tls,
        family: addressFamily,
        timeout: request.connectTimeout,
        signal,
        secureContext: this.#secureContext,
      },
    };
  }

  /** While the machine slept, the servers gave up what waits here, and no timer ran. */
  #dropStale(): void {
    const now = Date.now();
    if (now - this.#lastUse > idleTime) {
      const waiting = Object.values(this.#agents).flatMap((agent) => Object.values(agent.freeSockets));
      for (const socket of waiting.flat()) {
        socket?.destroy();
      }
    }
    this.#lastUse = now;
  }
}
