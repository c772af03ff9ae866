import { addAbortSignal } from 'node:stream';
import type { SecureContext } from 'node:tls';
import { WebSocket } from 'ws';
import { SocketFailure } from '#/platform/sockets/sockets';
import { LiveWebSocket } from './live_web_socket';
import { openSocket, socketFailure } from './open_socket';
import { TimeLimit } from './time_limit';

interface WebSocketTarget {
  readonly url: string;
  /** For look-up, connect and both handshakes together. */
  readonly timeout: number;
  readonly pingInterval: number;
  /** Ends the connection whenever it comes. */
  readonly signal: AbortSignal;
  /** Trusted roots other than the usual ones. */
  readonly secureContext?: SecureContext;
}

/** Rejects with a `SocketFailure`, or with the signal's reason. The address stays out of both. */
export async function openWebSocket(target: WebSocketTarget): Promise<LiveWebSocket> {
  const { pingInterval, secureContext, signal, timeout, url } = target;
  if (!URL.canParse(url)) {
    throw new SocketFailure('socket', 'the address is none');
  }
  const start = performance.now();
  const { hostname, port, protocol } = new URL(url);
  const tls = protocol === 'wss:';
  const socket = await openSocket({
    host: hostname.replace(/^\[(.+)\]$/, '$1'),
    port: Number(port) || (tls ? 443 : 80),
    tls,
    family: null,
    timeout,
    signal,
    secureContext,
  });
  addAbortSignal(signal, socket);
  const limit = new TimeLimit();
  limit.start(timeout - (performance.now() - start), () =>
    socket.destroy(new SocketFailure('timeout', `no WebSocket within ${timeout} ms`)),
  );
  try {
    return await new Promise((resolve, reject) => {
      const webSocket = new WebSocket(url, { createConnection: () => socket, perMessageDeflate: false });
      // Stays for good: what breaks while nobody listens must not end the host.
      webSocket.on('error', reject);
      webSocket.once('open', () => resolve(new LiveWebSocket(webSocket, pingInterval)));
    });
  } catch (error) {
    socket.destroy();
    throw error instanceof SocketFailure ? error : socketFailure(error, 'socket');
  } finally {
    limit.stop();
  }
}
