export interface SocketAddress {
  readonly host: string;
  readonly port: number;
  /** TLS checks the certificate chain against the system's roots and the host name, always. */
  readonly tls: boolean;
  readonly connectTimeout?: number;
  /** Restricts name look-up to one address family. */
  readonly family?: 4 | 6;
}

export interface SocketConnection {
  /** Chunks as they arrive; ends when the other side closes, throws a `SocketFailure` on an error. */
  readonly incoming: AsyncIterable<Uint8Array>;
  write(bytes: Uint8Array): Promise<void>;
  /** Drops the connection at once. */
  destroy(): void;
}

export interface Sockets {
  connect(address: SocketAddress): Promise<SocketConnection>;
}

export type SocketFailureKind = 'timeout' | 'socket' | 'tls';

export class SocketFailure extends Error {
  override readonly name = 'SocketFailure';

  constructor(
    readonly kind: SocketFailureKind,
    message: string,
    readonly code: string | null = null,
  ) {
    super(message);
  }
}
