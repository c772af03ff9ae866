import { bridgeProtocol, createHostLink, secretProtocolPrefix } from './bridge_protocol';
import type { HostLink } from './host_link';

const secretKey = 'host_secret';

/** Connects this page to the host that served it. Rejects when the host refuses or can't be reached. */
export function connectHost(onLost: (reason: string) => void): Promise<HostLink> {
  const socket = new WebSocket(`ws://${location.host}/bridge`, [
    bridgeProtocol,
    secretProtocolPrefix + takeSecret(),
  ]);
  socket.binaryType = 'arraybuffer';
  const link = createHostLink({
    send: (bytes) => socket.send(bytes as Uint8Array<ArrayBuffer>),
    onMessage: (listener) =>
      socket.addEventListener('message', (event) => listener(new Uint8Array(event.data as ArrayBuffer))),
  });
  return new Promise((resolve, reject) => {
    socket.addEventListener('open', () => resolve(link));
    socket.addEventListener('close', (event) => {
      const error = new Error('The wallet service is not reachable.');
      link.close(error);
      reject(error);
      onLost(event.reason);
    });
  });
}

/** The secret comes behind "#", where it is never sent; it then moves out of the address bar. */
function takeSecret(): string {
  const fromAddress = location.hash.slice(1);
  if (fromAddress) {
    sessionStorage.setItem(secretKey, fromAddress);
    history.replaceState(null, '', location.pathname);
  }
  return sessionStorage.getItem(secretKey) ?? '';
}
