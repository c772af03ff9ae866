import { once } from 'node:events';
import { WebSocket } from 'ws';
import { bridgePath, bridgeProtocol, createHostLink, secretProtocolPrefix } from '#/platform/bridge_protocol';
import type { HostLink } from '#/platform/host_link';

/** Reaches a host as its page does, without a browser. What it is asked after its end is never answered. */
export async function linkPage(address: string): Promise<HostLink & { close(): void }> {
  const { origin, host, hash } = new URL(address);
  const protocols = [bridgeProtocol, secretProtocolPrefix + hash.slice(1)];
  const socket = new WebSocket(`ws://${host}${bridgePath}`, protocols, { headers: { origin } });
  const link = createHostLink({
    send: (bytes) => socket.send(bytes),
    onMessage: (listener) => socket.on('message', (data) => listener(data as Buffer)),
  });
  await once(socket, 'open');
  // A host that is killed breaks the connection.
  socket.on('error', () => {});
  return link;
}
