export interface WebSocketAddress {
  /** "ws:" or "wss:", with its query. It may carry a key, so it stays out of errors and logs. */
  readonly url: string;
  /** Milliseconds for look-up, connect and both handshakes together. */
  readonly openTimeout: number;
  /** Milliseconds between pings. A connection that leaves one without an answer until the next has broken. */
  readonly pingInterval: number;
}

export interface WebSocketConnection {
  /**
   * Text frames in order, for one reader; binary ones are left out. Ends when the other side closes and after `close`;
   * throws a `SocketFailure` when the connection broke.
   */
  readonly incoming: AsyncIterable<string>;
  /** Resolves when the network took the frame. Calls need not wait for each other: the order is kept. */
  send(text: string): Promise<void>;
  /** Resolves when the connection has ended, politely or not. Never rejects. */
  close(): Promise<void>;
}

/** For servers that tell what happens. The page's own sockets can't send pings, and may not reach strangers' servers. */
export interface WebSockets {
  /** Rejects with a `SocketFailure`; a refused handshake is of kind "socket". */
  connect(address: WebSocketAddress): Promise<WebSocketConnection>;
}
