import type { SocketAddress } from './sockets';

export interface SocketsHost {
  connect(address: SocketAddress): Promise<number>;
  write(handle: number, bytes: Uint8Array): Promise<void>;
  destroy(handle: number): Promise<void>;
}

export interface SocketsHostEvents {
  'sockets.data': [handle: number, bytes: Uint8Array];
  'sockets.ended': [handle: number, failure: Error | null];
}
