import type { SecureContext } from 'node:tls';
import { HttpFailure, type HttpFailureKind } from '#/platform/http/http_client';
import { SocketFailure, type SocketFailureKind } from '#/platform/sockets/sockets';
import { openSocket } from '../network/open_socket';
import { HttpConnection, idleTime } from './http_connection';
import type { WireRequest, WireResponse } from './http_exchange';

export interface ConnectedRequest extends WireRequest {
  readonly connectTimeout: number | null;
  readonly addressFamily: 4 | 6 | null;
}

interface IdleConnection {
  readonly route: string;
  readonly connection: HttpConnection;
  /** By the wall clock, which goes on while the machine sleeps. */
  readonly since: number;
}

const kinds: Readonly<Record<SocketFailureKind, HttpFailureKind>> = {
  timeout: 'connectTimeout',
  socket: 'connectionError',
  tls: 'connectionError',
  certificate: 'badCertificate',
};

/** Finds or opens the connection for each request, and keeps it for the next one for a short while. */
export class HttpConnections {
  readonly #secureContext: SecureContext | undefined;
  readonly #idle = new Set<IdleConnection>();

  constructor(secureContext?: SecureContext) {
    this.#secureContext = secureContext;
  }

  /** The kinds "connectTimeout", "connectionError" and "badCertificate" mean that nothing was written. */
  async send(request: ConnectedRequest, signal: AbortSignal): Promise<WireResponse> {
    const route = `${request.url.origin} ${request.addressFamily}`;
    for (;;) {
      signal.throwIfAborted();
      const waiting = this.#takeIdle(route);
      const connection = waiting ?? (await this.#open(request, signal));
      try {
        return await connection.send(request, signal, () => {
          this.#idle.add({ route, connection, since: Date.now() });
        });
      } catch (error) {
        // A waiting connection may have been closed meanwhile. Nothing was written to it, so another may serve.
        if (!waiting || !(error instanceof HttpFailure) || error.kind !== 'connectionError') {
          throw error;
        }
      }
    }
  }

  close(): void {
    for (const { connection } of this.#idle) {
      connection.destroy(new Error('the host stops'));
    }
    this.#idle.clear();
  }

  #takeIdle(route: string): HttpConnection | null {
    // The one used last is the least likely to be closing.
    for (const idle of [...this.#idle].reverse()) {
      const expired = Date.now() - idle.since > idleTime.longest;
      if (expired || idle.route === route) {
        this.#idle.delete(idle);
      }
      if (expired) {
        idle.connection.destroy(new Error('unused for too long'));
      } else if (idle.route === route) {
        return idle.connection;
      }
    }
    return null;
  }

  async #open(request: ConnectedRequest, signal: AbortSignal): Promise<HttpConnection> {
    const { url } = request;
    const tls = url.protocol === 'https:';
    try {
      const [socket, { Client }] = await Promise.all([
        openSocket({
          host: url.hostname.replace(/^\[(.*)\]$/, '$1'),
          port: Number(url.port) || (tls ? 443 : 80),
          tls,
          family: request.addressFamily,
          timeout: request.connectTimeout,
          signal,
          secureContext: this.#secureContext,
        }),
        // Loaded with the first request, because it costs time and memory.
        import('undici'),
      ]);
      return new HttpConnection(Client, url.origin, socket);
    } catch (error) {
      throw error instanceof SocketFailure ? new HttpFailure(kinds[error.kind], error.message) : error;
    }
  }
}
