import type { IncomingMessage } from 'node:http';
import { networkInterfaces } from 'node:os';
import { HttpServer } from '../servers/http_server';
import { signIp } from './ip_statement';

/** Tells whoever asks over IPv6 from which address, and signs that. */
export class IpObserver extends HttpServer {
  protected override readonly loopback = '::1';

  /** False on a machine without IPv6. */
  static get canListen(): boolean {
    const own = Object.values(networkInterfaces()).flat();
    return own.some((network) => network?.address === '::1');
  }

  protected answer({ pathname }: URL, _body: string, { socket }: IncomingMessage): unknown {
    this.requests.push(pathname);
    return signIp(socket.remoteAddress ?? '');
  }
}
