import type { WebSocketAddress } from './web_sockets';

export interface WebSocketsHost {
  /** Answers the handle by which the other calls name the connection. */
  connect(address: WebSocketAddress): Promise<number>;
  /** The next text, or null when the connection has ended as it should. */
  read(handle: number): Promise<string | null>;
  send(handle: number, text: string): Promise<void>;
  /** Answers when the connection has ended. */
  close(handle: number): Promise<void>;
}
