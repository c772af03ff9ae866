import type { Sockets } from '#/platform/sockets/sockets';
import type { Cancel } from '#/toolkit/cancel';
import { doubleHash } from '../../crypto/double_hash';
import { BroadcastUncertainException } from '../../error/transaction_errors';
import { type ElectrumCall, ElectrumClient } from '../../network/electrum/electrum_client';
import { ElectrumEndpoint } from '../../network/electrum/electrum_endpoint';
import {
  ElectrumConnectionException,
  ElectrumRpcException,
  ElectrumSessionException,
} from '../../network/electrum/electrum_exceptions';
import { engineNodeAddress } from '../../nodes/engine_node_address';
import { bearsMark, type ChainMark } from '../../nodes/probes/chain_mark';
import { electrumHeight } from '../../nodes/probes/electrum_probe_strategy';
import { isJsonObject } from '../../utils/json_object';
import { blockTimeOfHeader } from './block_time_of_header';
import { electrumUrlFor } from './electrum_url_for';
import type { UtxoNetwork } from './utxo_network';
import { BroadcastRefusedException, UtxoServerException, WrongChainException } from './utxo_server_errors';
import type { HistoryEntry } from './utxo_state';

const alreadyKnown =
  /txn-already-(in-mempool|known)|already in (the )?(block ?chain|mempool|utxo set)|already have transaction/i;

/** What the server's own node said, in whatever the server wraps it: it has looked at the payment and doesn't take it. */
const nodeRefusal = /(?<![\w-])-2[56]\b/;

/** JSON-RPC's "internal error", and what servers say when they have too much to do. */
const troubleCodes: ReadonlySet<number | null> = new Set([-32_603, -101, -102]);

const changeEvents: ReadonlySet<string> = new Set([
  'blockchain.headers.subscribe',
  'blockchain.scripthash.subscribe',
]);

/** One Electrum server, asked for what a wallet needs. Each answer is checked; one that makes no sense is an error. */
export class UtxoServer {
  readonly #client: ElectrumClient;
  readonly #network: UtxoNetwork;
  #relayFee: number | null = null;
  #isClosed = false;
  #asked = 0;

  /** Nothing is sent yet. Throws a `RangeError` for an address without a port. */
  constructor(sockets: Sockets, nodeUrl: string, network: UtxoNetwork) {
    const url = electrumUrlFor(nodeUrl);
    const endpoint = ElectrumEndpoint.tryParse(engineNodeAddress(url), url.startsWith('ssl://'));
    if (!endpoint) {
      throw new RangeError(`nodeUrl: not host:port: ${nodeUrl}`);
    }
    this.#client = new ElectrumClient(sockets, endpoint, { maxProtocol: '1.5' });
    this.#network = network;
  }

  /** "host:port" */
  get address(): string {
    return String(this.#client.endpoint);
  }

  /** Calls `listener` when there may be a new block or payment. */
  onNews(listener: () => void): Cancel {
    return this.#client.notifications.listen(({ method }) => {
      if (changeEvents.has(method)) {
        listener();
      }
    });
  }

  /** Throws a `WrongChainException`. Asks each time: what lies behind an address can change. */
  async verifyChain(): Promise<void> {
    const { coin, mark } = this.#network;
    const headers = await this.#ask(mark.blocks, ({ height }) => ['blockchain.block.header', [height]]).catch(
      async (error) => {
        if (mark.areOwn || !(error instanceof ElectrumRpcException) || (await this.#reaches(mark))) {
          throw error;
        }
        return []; // People practise on chains that are too short for the blocks of another one.
      },
    );
    if (!bearsMark(mark, headers)) {
      throw new WrongChainException(coin, this.address);
    }
  }

  /** The least that the server takes, in satoshis for each byte. Asks once. */
  async relayFee(): Promise<number> {
    if (this.#relayFee === null) {
      const fee = await this.#call('blockchain.relayfee');
      if (typeof fee !== 'number' || fee < 0) {
        throw this.#error('malformed relay fee');
      }
      this.#relayFee = Math.ceil(Math.round(fee * 1e8) / 1000);
    }
    return this.#relayFee;
  }

  /** What gets a payment into one of the next so many blocks, in satoshis for each byte. 0 or below: unknown. */
  async feeRates(blocks: readonly number[]): Promise<readonly number[]> {
    const fees = await this.#ask(blocks, (count) => ['blockchain.estimatefee', [count]]);
    return fees.map((fee) => {
      if (typeof fee !== 'number') {
        throw this.#error('malformed fee estimate');
      }
      return Math.round(fee * 1e8) / 1000;
    });
  }

  /** Subscribes to the news of blocks as well. */
  async tipHeight(): Promise<number> {
    const height = electrumHeight(await this.#call('blockchain.headers.subscribe'));
    if (height === null) {
      throw this.#error('no tip height');
    }
    return height;
  }

  /** A text that changes with the address's history; null while there is none. Subscribes to the news as well. */
  statuses(scriptHashes: readonly string[]): Promise<Map<string, string | null>> {
    return this.#askEach('blockchain.scripthash.subscribe', scriptHashes, [], (status) => {
      if (status !== null && typeof status !== 'string') {
        throw this.#error('malformed status');
      }
      return status;
    });
  }

  histories(scriptHashes: readonly string[]): Promise<Map<string, readonly HistoryEntry[]>> {
    return this.#askEach('blockchain.scripthash.get_history', scriptHashes, [], (history) => {
      if (!Array.isArray(history)) {
        throw this.#error('malformed history');
      }
      return history.map((entry) => this.#historyEntry(entry));
    });
  }

  /** All that the address has, in satoshis and without coins that carry tokens. */
  balances(scriptHashes: readonly string[]): Promise<Map<string, bigint>> {
    const method = 'blockchain.scripthash.get_balance';
    return this.#askEach(method, scriptHashes, this.#network.balanceOptions, (balance) => {
      if (isJsonObject(balance)) {
        const { confirmed, unconfirmed } = balance;
        if (Number.isSafeInteger(confirmed) && Number.isSafeInteger(unconfirmed)) {
          return BigInt(Number(confirmed)) + BigInt(Number(unconfirmed));
        }
      }
      throw this.#error('malformed balance');
    });
  }

  /** In hexadecimal and without witnesses, by id. What hashes to another id is refused. */
  transactions(txids: readonly string[]): Promise<Map<string, string>> {
    return this.#askEach('blockchain.transaction.get', txids, [false], (raw, txid) => {
      const transaction = this.#withoutWitness(raw);
      if (transaction === null || doubleHash(transaction) !== txid) {
        throw this.#error(`the transaction sent for ${txid} is not that transaction`);
      }
      return transaction;
    });
  }

  /** In seconds since 1970, by height. */
  blockTimes(heights: readonly number[]): Promise<Map<number, number>> {
    return this.#askEach('blockchain.block.header', heights, [], (header) => {
      if (typeof header !== 'string') {
        throw this.#error('malformed block header');
      }
      return blockTimeOfHeader(header);
    });
  }

  /**
   * Gives the transaction's id, also when the network has it already. Throws a `BroadcastRefusedException` when the
   * network doesn't take it; any other error leaves open whether it arrived, but for an `ElectrumUnreachableException`.
   */
  async broadcast(raw: string): Promise<string> {
    const txid = doubleHash(this.#network.withoutWitness(raw));
    const answer = await this.#call('blockchain.transaction.broadcast', [raw]).catch((error) => {
      if (!(error instanceof ElectrumRpcException) || error instanceof ElectrumSessionException) {
        throw error;
      }
      const { code, message } = error;
      if (alreadyKnown.test(message)) {
        return txid;
      }
      const isTrouble = troubleCodes.has(code) || BroadcastUncertainException.looksLikeTimeout(message);
      throw isTrouble && !nodeRefusal.test(message)
        ? this.#error(`no outcome: ${readableReason(message)}`)
        : new BroadcastRefusedException(this.#network.coin, readableReason(message));
    });
    if (typeof answer !== 'string' || answer.toLowerCase() !== txid) {
      throw this.#error(`the server answered ${answer} for the broadcast of ${txid}`);
    }
    return txid;
  }

  /** Takes no more questions, and ends the connection when those before are answered. */
  close(): void {
    this.#isClosed = true;
    if (this.#asked === 0) {
      this.#client.close();
    }
  }

  async #reaches({ blocks }: ChainMark): Promise<boolean> {
    const tipHeight = await this.tipHeight();
    return blocks.every(({ height }) => height <= tipHeight);
  }

  #call(method: string, params?: readonly unknown[]): Promise<unknown> {
    return this.#use(() => this.#client.call(method, params));
  }

  async #use<T>(ask: () => Promise<T>): Promise<T> {
    if (this.#isClosed) {
      throw new ElectrumConnectionException('closed');
    }
    this.#asked += 1;
    try {
      return await ask();
    } finally {
      this.#asked -= 1;
      if (this.#isClosed) {
        this.close();
      }
    }
  }

  async #askEach<Item, Answer>(
    method: string,
    items: readonly Item[],
    options: readonly unknown[],
    read: (answer: unknown, item: Item) => Answer,
  ): Promise<Map<Item, Answer>> {
    const answers = await this.#ask(items, (item) => [method, [item, ...options]]);
    return new Map(items.map((item, index) => [item, read(answers[index], item)]));
  }

  #ask<Item>(items: readonly Item[], callFor: (item: Item) => ElectrumCall): Promise<unknown[]> {
    return this.#use(() => this.#client.batch(items.map(callFor)));
  }

  #historyEntry(entry: unknown): HistoryEntry {
    if (isJsonObject(entry)) {
      const { height, tx_hash: txid } = entry;
      if (typeof txid === 'string' && /^[0-9a-f]{64}$/.test(txid) && Number.isSafeInteger(height)) {
        return { txid, height: Number(height) };
      }
    }
    throw this.#error('malformed history entry');
  }

  #withoutWitness(raw: unknown): string | null {
    try {
      return typeof raw === 'string' ? this.#network.withoutWitness(raw) : null;
    } catch {
      return null;
    }
  }

  #error(message: string): UtxoServerException {
    return new UtxoServerException(this.#network.coin, message);
  }
}

/** Servers quote the whole transaction. */
function readableReason(message: string): string {
  return message
    .replace(/\[[0-9a-f]*\]/gi, '')
    .replace(/\s+/g, ' ')
    .trim();
}
