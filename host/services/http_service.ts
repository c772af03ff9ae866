/*
 * Keeps the running requests of each connected page in a map of its own, under ids that the page
 * chooses, while all pages share one `HttpConnections`. `send` finishes a request in one call;
 * `open` leaves it in the map for later `read` calls.
 */
import type { SecureContext } from 'node:tls';
import type { HttpHost } from '#/platform/http/http_host';
import type { HostEnvironment, HostService } from './host_service';
import { HttpConnections } from './http/http_connections';
import { PageRequest } from './http/page_request';

/** Tests give a `secureContext` to trust an authority of their own; the page can't. */
export function createHttpService(
  _environment: HostEnvironment,
  { secureContext }: { readonly secureContext?: SecureContext } = {},
): HostService<HttpHost> {
  const connections = new HttpConnections(secureContext);
  return {
    connect(session) {
      const requests = new Map<number, PageRequest>();
      // A second call for the same id does nothing, so a cancel and the end of a request may come
      // in either order.
      const end = (id: number, reason: string) => {
        requests.get(id)?.end(reason);
        requests.delete(id);
      };
      session.onEnd(() => {
        // Goes through a copy of the keys, because `end` deletes from the map.
        for (const id of [...requests.keys()]) {
          end(id, 'the page has ended');
        }
      });
      return {
        async send(id, request) {
          const own = new PageRequest(connections, request);
          requests.set(id, own);
          try {
            return await own.send();
          } finally {
            end(id, 'the request is over');
          }
        },
        async open(id, request) {
          const own = new PageRequest(connections, request);
          requests.set(id, own);
          try {
            return await own.open();
          } catch (error) {
            end(id, 'the request is over');
            throw error;
          }
        },
        async read(id) {
          let bytes: Uint8Array | null = null;
          try {
            bytes = (await requests.get(id)?.read()) ?? null;
            return bytes;
          } finally {
            // Null stands for the end of the body, an unknown id and a `read` that threw; in each
            // case nothing is left to keep.
            if (bytes === null) {
              end(id, 'the request is over');
            }
          }
        },
        write: async (id, bytes) => requests.get(id)?.write(bytes) ?? false,
        cancel: async (id) => end(id, 'the request was cancelled'),
      };
    },
    close: async () => connections.close(),
  };
}
