import { setMaxListeners } from 'node:events';
import type { SecureContext } from 'node:tls';
import { SocketFailure } from '#/platform/sockets/sockets';
import type { WebSocketsHost } from '#/platform/web_sockets/web_sockets_host';
import type { HostEnvironment, HostService } from './host_service';
import type { LiveWebSocket } from './network/live_web_socket';
import { openWebSocket } from './network/open_web_socket';

/** Tests give a `secureContext` to trust an authority of their own; the page can't. */
export function createWebSocketsService(
  _environment: HostEnvironment,
  { secureContext }: { readonly secureContext?: SecureContext } = {},
): HostService<WebSocketsHost> {
  return {
    connect(session) {
      const pageEnded = new AbortController();
      setMaxListeners(0, pageEnded.signal);
      session.onEnd(() => pageEnded.abort(new SocketFailure('socket', 'the page has ended')));
      const open = new Map<number, LiveWebSocket>();
      let lastHandle = 0;
      return {
        async connect({ openTimeout, pingInterval, url }) {
          const socket = await openWebSocket({
            url,
            timeout: openTimeout,
            pingInterval,
            signal: pageEnded.signal,
            secureContext,
          });
          lastHandle += 1;
          open.set(lastHandle, socket);
          return lastHandle;
        },
        async read(handle) {
          let text: string | null = null;
          try {
            text = (await open.get(handle)?.read()) ?? null;
            return text;
          } finally {
            if (text === null) {
              open.delete(handle);
            }
          }
        },
        async send(handle, text) {
          const socket = open.get(handle);
          if (!socket) {
            throw new SocketFailure('socket', 'the connection is closed');
          }
          await socket.send(text);
        },
        async close(handle) {
          await open.get(handle)?.close();
          open.delete(handle);
        },
      };
    },
  };
}
