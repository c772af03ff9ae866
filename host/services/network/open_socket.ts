import { connect as connectTcp, isIP, type Socket } from 'node:net';
import { connect as connectTls, type SecureContext, TLSSocket } from 'node:tls';
import { SocketFailure } from '#/platform/sockets/sockets';
import { breakWhenCut, throwIfCut } from './cut_network';
import { TimeLimit } from './time_limit';

export interface SocketTarget {
  /** A name or a bare IP address. */
  readonly host: string;
  readonly port: number;
  readonly tls: boolean;
  /** Restricts name look-up to one address family. */
  readonly family: 4 | 6 | null;
  /** For look-up, connect and handshake together. */
  readonly timeout: number | null;
  readonly signal: AbortSignal;
  /** Trusted roots other than the usual ones. */
  readonly secureContext?: SecureContext;
}

/** How long one address of several may keep the next one waiting. Node's own 250 ms gives up on slow networks. */
const addressPatience = 1_000;
/** Nobody can own such a name, so no name server needs to hear of it, nor can one answer with its own address. */
const unassignedName = /\.invalid$/i;
/** After this silence the system asks whether the other side is still there. */
const deadPeerProbe = 60_000;

/**
 * Every connection of the host starts here. Rejects with a `SocketFailure`, or with the signal's reason; a
 * socket that is late is destroyed.
 */
export function openSocket(target: SocketTarget): Promise<Socket> {
  return new Promise((resolve, reject) => {
    target.signal.throwIfAborted();
    throwIfCut();
    if (unassignedName.test(target.host)) {
      throw new SocketFailure('socket', `getaddrinfo ENOTFOUND ${target.host}`, 'ENOTFOUND');
    }
    const options = {
      host: target.host,
      port: target.port,
      family: target.family ?? 0,
      noDelay: true,
      keepAlive: true,
      keepAliveInitialDelay: deadPeerProbe,
      autoSelectFamilyAttemptTimeout: addressPatience,
    };
    let socket: Socket;
    try {
      socket = target.tls
        ? connectTls({
            ...options,
            servername: isIP(target.host) ? undefined : target.host,
            secureContext: target.secureContext,
            // Said aloud, because an environment variable of Node could switch the check off.
            rejectUnauthorized: true,
          })
        : connectTcp(options);
    } catch (error) {
      reject(socketFailure(error, 'socket'));
      return;
    }

    breakWhenCut(socket);
    let tcpConnected = false;
    const limit = new TimeLimit();
    const settle = () => {
      limit.stop();
      target.signal.removeEventListener('abort', onAbort);
      socket.off('error', onError);
    };
    const giveUp = (reason: unknown) => {
      settle();
      socket.destroy();
      reject(reason);
    };
    const onAbort = () => giveUp(target.signal.reason);
    const onError = (error: Error) => {
      const badCertificate = socket instanceof TLSSocket && Boolean(socket.authorizationError);
      giveUp(socketFailure(error, badCertificate ? 'certificate' : tcpConnected ? 'tls' : 'socket'));
    };
    // Stays for good: a socket that breaks while nobody listens must not end the host.
    socket.on('error', () => {});
    socket.on('error', onError);
    socket.once('connect', () => {
      tcpConnected = true;
    });
    socket.once(target.tls ? 'secureConnect' : 'connect', () => {
      settle();
      resolve(socket);
    });
    target.signal.addEventListener('abort', onAbort);
    limit.start(target.timeout, () =>
      giveUp(new SocketFailure('timeout', `no connection within ${target.timeout} ms`)),
    );
  });
}

export function socketFailure(error: unknown, kind: 'socket' | 'tls' | 'certificate'): SocketFailure {
  const { message, code } = error as NodeJS.ErrnoException;
  // Several addresses that all failed come as one error without a text of its own.
  const text =
    error instanceof AggregateError ? error.errors.map((each) => each.message).join('; ') : message;
  return new SocketFailure(kind, text, code ?? null);
}
