import type { SocketAddress } from './sockets';

export interface SocketsHost {
  /** Answers the handle by which the other calls name the connection. */
  connect(address: SocketAddress): Promise<number>;
  /** The next bytes, or null when the other side has closed. */
  read(handle: number): Promise<Uint8Array | null>;
  write(handle: number, bytes: Uint8Array): Promise<void>;
  destroy(handle: number): Promise<void>;
}
