import type { Server } from 'node:http';
import { type AddressInfo, createServer, type Server as NetServer } from 'node:net';

export interface LoopbackListener {
  readonly port: number;
  /** Lets nobody new in. Connections that are open stay. */
  close(): void;
}

/** Of free ports. Somebody else hardly ever has the other half of even one. */
const mostTries = 20;

/**
 * Listens on both loopback addresses with one port. Browsers ask ::1 first for "localhost", so a program of
 * somebody else that listened there would be given the page's address and with it the secret.
 * Port 0 takes a free one.
 */
export async function listenOnLoopback(server: Server, port: number): Promise<LoopbackListener> {
  const options = { allowHalfOpen: true, noDelay: true };
  const second = createServer(options, (socket) => server.emit('connection', socket));
  for (let left = mostTries; ; left -= 1) {
    await listen(server, port, '127.0.0.1');
    const own = (server.address() as AddressInfo).port;
    const close = () => {
      server.close();
      second.close();
    };
    try {
      await listen(second, own, '::1');
      return { port: own, close };
    } catch (error) {
      const { code } = error as NodeJS.ErrnoException;
      if (code === 'EADDRNOTAVAIL' || code === 'EAFNOSUPPORT') {
        return { port: own, close };
      }
      await new Promise((resolve) => server.close(resolve));
      // Windows keeps ranges of ports for itself, for each kind of address its own, and allows nobody else there.
      const isTaken = code === 'EADDRINUSE' || (code === 'EACCES' && process.platform === 'win32');
      if (!isTaken || port !== 0 || left === 1) {
        throw error;
      }
    }
  }
}

function listen(server: NetServer, port: number, address: string): Promise<void> {
  return new Promise((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, address, () => {
      server.off('error', reject);
      resolve();
    });
  });
}
