/*
 * Pushes account changes to WebSocket clients. An accountSubscribe message goes through #take,
 * which files it under a number and answers with that number; tell later walks the filed entries
 * and notifies those whose address changed, reading the account from the view at that moment.
 * Replies and notifications leave through #say, which sends nothing while isSilent answers true.
 * When a socket closes, its entries go with it.
 */
import type { Server as HttpServer } from 'node:http';
import type { Server } from 'node:net';
import type { Address } from '@solana/kit';
import { type WebSocket, WebSocketServer } from 'ws';
import { isJsonObject } from '#/core/utils/json_object';
import { parseJson } from '#/core/utils/parse_json';
import { writeJson } from '#/core/utils/write_json';
import { describeAccount } from './describe_account';
import { listIn } from './rpc_params';
import type { SolanaView } from './solana_view';

interface Subscription {
  readonly socket: WebSocket;
  readonly address: Address;
  readonly options: unknown;
}

/** The side of a node that tells of changes, over WebSockets at the same port. */
export class SolanaSubscriptions {
  readonly #view: SolanaView;
  readonly #isSilent: () => boolean;
  readonly #sockets = new Set<WebSocket>();
  readonly #subscriptions = new Map<number, Subscription>();
  /**
   * Counts up across all sockets, so the first subscription is 1 and a number is not given out
   * again after its socket has closed.
   */
  #lastId = 0;

  constructor(view: SolanaView, isSilent: () => boolean) {
    this.#view = view;
    this.#isSilent = isSilent;
  }

  /** Addresses that somebody listens to now. */
  get addresses(): readonly string[] {
    // An address appears once per subscription, so it may be repeated.
    return [...this.#subscriptions.values()].map(({ address }) => address);
  }

  serve(server: Server): void {
    // With autoPong on, ws would answer pings by itself and a silent node would still look alive.
    new WebSocketServer({ server: server as HttpServer, autoPong: false }).on('connection', (socket) => {
      this.#sockets.add(socket);
      // Node throws an 'error' event that has no listener, which would bring down the process.
      socket.on('error', () => {});
      socket.on('ping', (data) => this.#isSilent() || socket.pong(data));
      socket.on('message', (data) => this.#take(socket, String(data)));
      socket.on('close', () => {
        this.#sockets.delete(socket);
        for (const [id, subscription] of this.#subscriptions) {
          if (subscription.socket === socket) {
            this.#subscriptions.delete(id);
          }
        }
      });
    });
  }

  tell(changed: ReadonlySet<Address>): void {
    for (const [id, { address, options, socket }] of this.#subscriptions) {
      if (changed.has(address)) {
        const account = describeAccount(this.#view.account(address), options, this.#view.account);
        const params = { result: this.#view.inContext(account), subscription: id };
        this.#say(socket, { jsonrpc: '2.0', method: 'accountNotification', params });
      }
    }
  }

  /** All connections end as they should. */
  end(): void {
    for (const socket of this.#sockets) {
      // 1001 is the code for "going away". The entries stay until the 'close' event removes them.
      socket.close(1001);
    }
  }

  /** All connections end without a word. */
  break(): void {
    for (const socket of this.#sockets) {
      socket.terminate();
    }
  }

  #take(socket: WebSocket, text: string): void {
    const request = parseJson(text);
    if (!isJsonObject(request) || request.method !== 'accountSubscribe') {
      const error = { code: -32601, message: 'Method not found' };
      this.#say(socket, { jsonrpc: '2.0', error, id: null });
      return;
    }
    const [address, options] = listIn(request.params);
    this.#lastId += 1;
    this.#subscriptions.set(this.#lastId, { socket, address: address as Address, options });
    this.#say(socket, { jsonrpc: '2.0', result: this.#lastId, id: request.id });
  }

  #say(socket: WebSocket, message: unknown): void {
    if (!this.#isSilent()) {
      socket.send(writeJson(message));
    }
  }
}
