export interface SocketAddress {
  /** A name or an IP address (IPv6 without brackets). */
  readonly host: string;
  readonly port: number;
  /** TLS checks the certificate chain against the trusted roots and the host's name or address, always. */
  readonly tls: boolean;
  /** Milliseconds for look-up, connect and TLS handshake together; without it the system decides. */
  readonly connectTimeout?: number;
  /** Restricts name look-up to one address family. */
  readonly family?: 4 | 6;
}

export interface SocketConnection {
  /**
   * Chunks in order, for one reader. Ends when the other side closes and after `destroy`; throws a
   * `SocketFailure` when the connection broke. The other side is held back while nobody reads.
   */
  readonly incoming: AsyncIterable<Uint8Array>;
  /** Resolves when the network took the bytes. Calls need not wait for each other: the order is kept. */
  write(bytes: Uint8Array): Promise<void>;
  /** Drops the connection at once. */
  destroy(): void;
}

export interface Sockets {
  /** Rejects with a `SocketFailure`. */
  connect(address: SocketAddress): Promise<SocketConnection>;
}

/** "tls": the handshake failed for another reason than the certificate. */
export type SocketFailureKind = 'timeout' | 'socket' | 'tls' | 'certificate';

export class SocketFailure extends Error {
  override readonly name = 'SocketFailure';

  constructor(
    readonly kind: SocketFailureKind,
    message: string,
    /** The system's own code ("ECONNREFUSED", "CERT_HAS_EXPIRED"). */
    readonly code: string | null = null,
  ) {
    super(message);
  }
}
