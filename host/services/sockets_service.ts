import { setMaxListeners } from 'node:events';
import type { Socket } from 'node:net';
import type { SecureContext } from 'node:tls';
import { SocketFailure } from '#/platform/sockets/sockets';
import type { SocketsHost } from '#/platform/sockets/sockets_host';
import type { HostEnvironment, HostService } from './host_service';
import { openSocket, socketFailure } from './network/open_socket';

interface OpenSocket {
  readonly socket: Socket;
  readonly chunks: AsyncIterator<Uint8Array>;
}

/** Tests give a `secureContext` to trust an authority of their own; the page can't. */
export function createSocketsService(
  _environment: HostEnvironment,
  { secureContext }: { readonly secureContext?: SecureContext } = {},
): HostService<SocketsHost> {
  return {
    connect(session) {
      const pageEnded = new AbortController();
      // Many connections may be under way at once, and each listens.
      setMaxListeners(0, pageEnded.signal);
      const open = new Map<number, OpenSocket>();
      let lastHandle = 0;
      session.onEnd(() => {
        pageEnded.abort(new SocketFailure('socket', 'the page has ended'));
        for (const { socket } of open.values()) {
          socket.destroy();
        }
      });

      /** Bytes still on their way out go on; the handle is free once the socket has closed. */
      const forget = (handle: number, socket: Socket) => {
        if (socket.closed) {
          open.delete(handle);
        } else {
          socket.once('close', () => open.delete(handle));
        }
      };
      return {
        async connect(address) {
          const socket = await openSocket({
            host: address.host,
            port: address.port,
            tls: address.tls,
            family: address.family ?? null,
            timeout: address.connectTimeout ?? null,
            signal: pageEnded.signal,
            secureContext,
          });
          lastHandle += 1;
          open.set(lastHandle, { socket, chunks: socket.iterator({ destroyOnReturn: false }) });
          return lastHandle;
        },
        async read(handle) {
          const entry = open.get(handle);
          if (!entry) {
            return null;
          }
          try {
            const next = await entry.chunks.next();
            if (!next.done) {
              return next.value;
            }
          } catch (error) {
            open.delete(handle);
            if (entry.socket.errored) {
              throw socketFailure(error, 'socket');
            }
            // Without an error of the socket's own it was the page that dropped it.
            return null;
          }
          forget(handle, entry.socket);
          return null;
        },
        write(handle, bytes) {
          const socket = open.get(handle)?.socket;
          return new Promise((resolve, reject) => {
            if (!socket) {
              reject(new SocketFailure('socket', 'the connection is closed'));
              return;
            }
            socket.write(bytes, (error) => (error ? reject(socketFailure(error, 'socket')) : resolve()));
          });
        },
        async destroy(handle) {
          open.get(handle)?.socket.destroy();
          open.delete(handle);
        },
      };
    },
  };
}
