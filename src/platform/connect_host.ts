import {
  bridgePath,
  bridgeProtocol,
  createHostLink,
  openedElsewhereCode,
  secretProtocolPrefix,
  ticketPath,
  ticketPrefix,
} from './bridge_protocol';
import type { HostLink } from './host_link';

/**
 * Why this page has no host:
 * - "openedElsewhere": another page took its place. Reloading this one takes it back.
 * - "unreachable": the host has ended or hangs. This page reloads itself when it answers again.
 * - "refused": the host runs, but this page belongs to an earlier start of it or was opened without the address
 *   that the host gave out.
 */
export type HostLoss = 'openedElsewhere' | 'unreachable' | 'refused';

const secretKey = 'host_secret';
const retryInterval = 2_000;

/**
 * Connects this page to the host that served it. Without a host the promise never settles: `onLost` is told, and
 * what it shows is all that there is until the page is loaded anew.
 */
export async function connectHost(onLost: (loss: HostLoss) => void): Promise<HostLink> {
  const secret = await takeSecret();
  const socket = new WebSocket(`ws://${location.host}${bridgePath}`, [
    bridgeProtocol,
    secretProtocolPrefix + secret,
  ]);
  socket.binaryType = 'arraybuffer';
  const link = createHostLink({
    send: (bytes) => socket.send(bytes as Uint8Array<ArrayBuffer>),
    onMessage: (listener) =>
      socket.addEventListener('message', (event) => listener(new Uint8Array(event.data as ArrayBuffer))),
  });
  return new Promise((resolve) => {
    let connected = false;
    socket.addEventListener('open', () => {
      connected = true;
      resolve(link);
    });
    socket.addEventListener('close', async (event) => {
      link.close(new Error('The connection to the host is lost.'));
      if (event.code === openedElsewhereCode) {
        onLost('openedElsewhere');
      } else if (!connected && (await hostAnswers())) {
        onLost('refused');
      } else {
        onLost('unreachable');
        await reloadWhenHostAnswers();
      }
    });
  });
}

/** The secret comes behind "#", where it is never sent, and moves to where only this window finds it again. */
async function takeSecret(): Promise<string> {
  // Pasted over the address of a page that is open, a new one changes only this part and loads nothing.
  addEventListener('hashchange', () => {
    if (keyInAddress()) {
      location.reload();
    }
  });
  const key = keyInAddress();
  const secret = key?.startsWith(ticketPrefix) ? await exchangeTicket(key) : key;
  if (secret !== null) {
    sessionStorage.setItem(secretKey, secret);
    history.replaceState(null, '', location.pathname);
  }
  return sessionStorage.getItem(secretKey) ?? '';
}

function keyInAddress(): string | null {
  return /^#((?:ticket\.)?[0-9a-f]{64})$/.exec(location.hash)?.[1] ?? null;
}

/** Empty for a ticket that was used already; null when the host can't be asked, which may be tried again. */
async function exchangeTicket(ticket: string): Promise<string | null> {
  try {
    const response = await fetch(ticketPath, { method: 'POST', headers: { authorization: ticket } });
    return await response.text();
  } catch {
    return null;
  }
}

async function hostAnswers(): Promise<boolean> {
  try {
    await fetch('/', { method: 'HEAD', cache: 'no-store' });
    return true;
  } catch {
    return false;
  }
}

async function reloadWhenHostAnswers(): Promise<void> {
  do {
    await new Promise((resolve) => setTimeout(resolve, retryInterval));
  } while (!(await hostAnswers()));
  location.reload();
}
