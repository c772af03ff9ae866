import type { Cancel } from '#/toolkit/cancel';
import type { UtxoServer } from './utxo_server';

/** The connection that a wallet's passes share. */
export class ServerLink {
  readonly #connect: () => UtxoServer;
  readonly #onNews: () => void;
  #server: UtxoServer | null = null;
  #stopNews: Cancel = () => {};

  constructor(connect: () => UtxoServer, onNews: () => void) {
    this.#connect = connect;
    this.#onNews = onNews;
  }

  /** Throws where the node's address is none. */
  get server(): UtxoServer {
    if (!this.#server) {
      this.#server = this.#connect();
      this.#stopNews = this.#server.onNews(this.#onNews);
    }
    return this.#server;
  }

  drop(): void {
    this.#stopNews();
    this.#server?.close();
    this.#server = null;
  }
}
