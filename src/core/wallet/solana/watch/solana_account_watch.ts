/*
 * Opens a WebSocket to a node, subscribes to each address and turns every account notification
 * into an empty event on one stream. The connector resolves once the subscriptions are sent,
 * without waiting for the node to confirm them. When the socket ends or breaks, the stream is
 * closed, which tells the listener to connect anew.
 */
import type { WebSocketConnection, WebSockets } from '#/platform/web_sockets/web_sockets';
import { BroadcastStream, type Stream } from '#/toolkit/stream';
import { isHeliusHost, stripApiKey, withHeliusKey } from '../../../nodes/helius_key';
import { nodeHost } from '../../../nodes/node_host';
import { errorType } from '../../../utils/error_type';
import { jsonMember } from '../../../utils/json_member';
import { AppLogger } from '../../../utils/logger';
import { parseJsonOrNull } from '../../../utils/parse_json_or_null';
import { writeJson } from '../../../utils/write_json';
import { rejectedHeliusKeys } from '../rpc/rejected_helius_keys';
import { confirmed } from '../rpc/solana_answers';
import { SolanaTransportException } from '../rpc/solana_rpc';

const openTimeout = 10_000;
const pingInterval = 30_000;

/** Tells when something happens at one of the accounts, though not what. */
export interface SolanaAccountWatch {
  /** Ends when nothing more can be heard. */
  readonly changes: Stream<void>;
  close(): Promise<void>;
}

export type SolanaWatchConnector = (
  nodeUrl: string,
  addresses: readonly string[],
) => Promise<SolanaAccountWatch>;

/** Listens at a node's WebSocket, which has the address of the node. */
export class SolanaWebSocketWatch implements SolanaAccountWatch {
  readonly changes = new BroadcastStream<void>();
  readonly #socket: WebSocketConnection;

  private constructor(socket: WebSocketConnection) {
    this.#socket = socket;
  }

  static withApiKey(sockets: WebSockets, apiKey: string): SolanaWatchConnector {
    return async (nodeUrl, addresses) => {
      // The key is used just for a Helius host and while it is not among the rejected ones, so
      // other nodes don't receive it.
      const key = isHeliusHost(nodeUrl) && !rejectedHeliusKeys.has(apiKey) ? apiKey : '';
      const url = withHeliusKey(webSocketUrlFor(nodeUrl), key);
      try {
        const socket = await sockets.connect({ url, openTimeout, pingInterval });
        const watch = new SolanaWebSocketWatch(socket);
        // Not awaited, because it runs until the socket ends and would hold back the subscriptions
        // and the returned watch.
        void watch.#listen(key);
        await watch.#subscribe(addresses);
        return watch;
      } catch (error) {
        // Gives the host and the type of the error in place of its text, which could quote the
        // address with the key.
        throw new SolanaTransportException(
          `live updates from ${nodeHost(nodeUrl)} failed to connect (${errorType(error)})`,
        );
      }
    };
  }

  /**
   * Can run more than once: #listen calls it when the frames end, even if the owner or a failed
   * subscription has closed the watch already.
   */
  async close(): Promise<void> {
    await this.#socket.close();
    this.changes.close();
  }

  async #subscribe(addresses: readonly string[]): Promise<void> {
    const options = { encoding: 'base64', ...confirmed };
    const frames = addresses.map((address, place) =>
      writeJson({
        jsonrpc: '2.0',
        id: place + 1,
        method: 'accountSubscribe',
        params: [address, options],
      }),
    );
    try {
      await Promise.all(frames.map((frame) => this.#socket.send(frame)));
    } catch (error) {
      // The connector throws in this case, so its caller gets no watch and could not close the
      // socket itself.
      await this.close();
      throw error;
    }
  }

  async #listen(key: string): Promise<void> {
    try {
      for await (const frame of this.#socket.incoming) {
        // Replies to the subscriptions and frames that aren't JSON pass through here without an
        // event.
        if (jsonMember(parseJsonOrNull(frame), 'method') === 'accountNotification') {
          this.changes.emit();
        }
      }
    } catch (error) {
      AppLogger.d(`Solana live updates: ${stripApiKey(String(error), key)}`);
    }
    // Whoever waits for changes has to connect anew, whatever the end was.
    await this.close();
  }
}

export function webSocketUrlFor(nodeUrl: string): string {
  // Only the scheme changes, so port, path and query stay. Plain http becomes ws, and any other
  // scheme becomes the encrypted wss.
  return nodeUrl.replace(/^([a-z][a-z\d+.-]*):/i, (_, scheme: string) =>
    scheme.toLowerCase() === 'http' ? 'ws:' : 'wss:',
  );
}
