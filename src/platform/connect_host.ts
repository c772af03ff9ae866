import {
  bridgePath,
  bridgeProtocol,
  createHostLink,
  openedElsewhereCode,
  secretProtocolPrefix,
  takenOverCode,
} from './bridge_protocol';
import type { HostLink } from './host_link';

/**
 * Why this page has no host:
 * - "openedElsewhere": another page took its place. Reloading this one takes it back.
 * - "takenOver": another host, on another computer perhaps, goes on with the data.
 * - "unreachable": the host has ended. Should it still run, a reload connects anew.
 * - "refused": this page was opened without the address that the host printed, or with that of an earlier start.
 */
export type HostLoss = 'openedElsewhere' | 'takenOver' | 'unreachable' | 'refused';

const lossByCode = new Map<number, HostLoss>([
  [openedElsewhereCode, 'openedElsewhere'],
  [takenOverCode, 'takenOver'],
]);

const secretKey = 'host_secret';

/**
 * Connects this page to the host that served it. Without a host neither this nor any later call settles: `onLost`
 * is told, once, and what it shows is all that there is until the page is loaded anew.
 */
export function connectHost(onLost: (loss: HostLoss) => void): Promise<HostLink> {
  const socket = new WebSocket(`ws://${location.host}${bridgePath}`, [
    bridgeProtocol,
    secretProtocolPrefix + takeSecret(),
  ]);
  socket.binaryType = 'arraybuffer';
  const link = createHostLink({
    send: (bytes) => socket.send(bytes as Uint8Array<ArrayBuffer>),
    onMessage: (listener) =>
      socket.addEventListener('message', (event) => listener(new Uint8Array(event.data as ArrayBuffer))),
  });
  return new Promise((resolve) => {
    // The host has just served this page, so one that takes no connection refuses it.
    let loss: HostLoss = 'refused';
    socket.addEventListener('open', () => {
      loss = 'unreachable';
      resolve(link);
    });
    socket.addEventListener('close', ({ code }) => {
      link.close();
      onLost(lossByCode.get(code) ?? loss);
    });
  });
}

/** The secret comes behind "#", where it is never sent, and moves to where only this window finds it again. */
function takeSecret(): string {
  // Pasted over the address of a page that is open, a new one changes only this part and loads nothing.
  addEventListener('hashchange', () => {
    if (secretInAddress()) {
      location.reload();
    }
  });
  const secret = secretInAddress();
  if (secret) {
    sessionStorage.setItem(secretKey, secret);
    history.replaceState(null, '', location.pathname);
  }
  return sessionStorage.getItem(secretKey) ?? '';
}

function secretInAddress(): string | undefined {
  return /^#([0-9a-f]{64})$/.exec(location.hash)?.[1];
}
