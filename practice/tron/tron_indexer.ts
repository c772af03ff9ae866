/*
 * Turns the mined transactions of a chain into two growing lists, one of transactions and one of
 * contract events, and answers questions about an address from them. Nothing is indexed until
 * somebody asks: each question first reads what was mined since the last one. Those readings queue
 * up behind one another, because they share the lists and the position in the chain. A mined
 * transaction adds one item to the first list and one to the second for each log of its receipt.
 * Pages and received payments are then picked out by address.
 */
import { jsonMember } from '#/core/utils/json_member';
import { ContractFacts, type ContractRunner } from '../ethereum/contract_facts';
import type { ReceivedPayment } from '../services/paying_chain';
import type { MinedTransaction } from './mined_transaction';
import { base58, hexAddress } from './tron_address_texts';

/** By their topic. */
const eventTypes: Readonly<Record<string, string>> = {
  '0xddf252ad1be2c89b69c2b068fc378daa952ba7f163c4a11628f55a4df523b3ef': 'Transfer',
  '0x8c5be1e5ebec7d5bd14f71427d1e84f3dd0314c0f7b2291e5b200ac8c7c3b925': 'Approval',
};

/**
 * Keeps the addresses beside the finished answer, so that both lists can be searched in the same
 * way, whatever their JSON looks like.
 */
interface Item {
  /** In base58. */
  readonly parties: readonly string[];
  readonly json: unknown;
}

/**
 * As the receipt has it, in hex. The first topic tells the kind of event, the next two its sides.
 */
interface Log {
  readonly address: string;
  readonly topics: readonly string[];
  readonly data: string;
}

/**
 * The blocks' transactions must only be added at the end of the list: the indexer remembers how
 * many it has read, not which.
 */
interface IndexedChain extends ContractRunner {
  readonly height: number;
  readonly mined: readonly MinedTransaction[];
}

/** What the accounts of a chain did, told in TronGrid's language. */
export class TronIndexer {
  readonly #chain: IndexedChain;
  /** Oldest first. */
  readonly #transactions: Item[] = [];
  readonly #events: Item[] = [];
  readonly #contracts: ContractFacts;
  /**
   * How many of the mined transactions have been taken, which is also the index of the next one.
   */
  #read = 0;
  /**
   * The end of the queue of readings. A new one starts when this settles.
   */
  #reading = Promise.resolve();

  constructor(chain: IndexedChain) {
    this.#chain = chain;
    this.#contracts = new ContractFacts(chain);
  }

  transactions(query: URLSearchParams): Promise<unknown> {
    return this.#page(this.#transactions, query);
  }

  tokenTransfers(query: URLSearchParams): Promise<unknown> {
    return this.#page(this.#events, query);
  }

  /** The oldest first. What a contract passed on isn't in it. */
  async received(address: string): Promise<ReceivedPayment[]> {
    await this.#catchUp();
    const tokens = this.#events
      .map(({ json }) => json)
      .filter((json) => jsonMember(json, 'type') === 'Transfer' && jsonMember(json, 'to') === address);
    return this.#chain.mined.flatMap(({ blockNumber, outcome, raw, txId }) => {
      // A contract call may have neither field. The amount is then 0, so it isn't taken for a
      // payment of the coin.
      const { amount = 0, to_address: to = '' } = raw.contract[0].parameter.value;
      // The block of the payment counts too: at height 105, a payment in block 103 has 3
      // confirmations.
      const confirmations = this.#chain.height - blockNumber + 1;
      const isPaid = outcome === 'SUCCESS' && amount > 0 && base58(to) === address;
      return [
        ...(isPaid ? [{ txId, contract: null, amount: BigInt(amount), confirmations }] : []),
        ...tokens
          .filter((json) => jsonMember(json, 'transaction_id') === txId)
          .map((json) => ({
            txId,
            contract: String(jsonMember(json, 'token_info', 'address')),
            amount: BigInt(String(jsonMember(json, 'value'))),
            confirmations,
          })),
      ];
    });
  }

  /**
   * Two questions at once would otherwise read side by side and mix up the order of the items. The
   * second one waits here, and then finds only what is new since the first.
   */
  #catchUp(): Promise<void> {
    this.#reading = this.#reading.then(() => this.#readNew());
    return this.#reading;
  }

  async #page(items: readonly Item[], query: URLSearchParams): Promise<unknown> {
    await this.#catchUp();
    const address = query.get('address') ?? '';
    const own = items.filter(({ parties }) => parties.includes(address));
    // The fingerprint is the index where the page before began, counted from the oldest item.
    // Items that arrive between two pages therefore don't shift the next one.
    const end = Number(query.get('fingerprint') ?? own.length);
    // With 25 items and a limit of 10, the first page has items 15 to 24 and the fingerprint 15,
    // the next has 5 to 14, and the last has 0 to 4 and no fingerprint.
    const start = Math.max(end - Number(query.get('limit')), 0);
    const data = own
      .slice(start, end)
      .reverse()
      .map(({ json }) => json);
    return {
      data,
      success: true,
      meta: { ...(start > 0 && { fingerprint: `${start}` }), page_size: data.length },
    };
  }

  async #readNew(): Promise<void> {
    // The copy and the new position are taken before anything is awaited, so a transaction mined
    // meanwhile is left for the next reading.
    const mined = this.#chain.mined.slice(this.#read);
    this.#read += mined.length;
    for (const transaction of mined) {
      // One by one, because the pages rely on the lists being in the order of the chain.
      await this.#take(transaction);
    }
  }

  async #take({
    blockNumber,
    evmHash,
    fee,
    outcome,
    raw,
    timestampMs,
    txId,
  }: MinedTransaction): Promise<void> {
    const {
      contract_address: contract,
      owner_address: owner,
      to_address: to,
    } = raw.contract[0].parameter.value;
    // A transaction that failed moved nothing inside, so its inner calls aren't asked for.
    const internal = evmHash === null || outcome !== 'SUCCESS' ? [] : await this.#internalOf(evmHash);
    // Recipients of inner calls are parties as well, so the transaction turns up in their history
    // too. Fields that are missing or empty are dropped before the conversion.
    this.#transactions.push({
      parties: [owner, to, contract, ...internal.map(({ to_address }) => to_address)].flatMap((one) =>
        one ? [base58(one)] : [],
      ),
      json: {
        ret: [{ contractRet: outcome, fee }],
        txID: txId,
        blockNumber,
        block_timestamp: timestampMs,
        raw_data: raw,
        internal_transactions: internal,
      },
    });
    const receipt = evmHash && (await this.#chain.call('eth_getTransactionReceipt', evmHash));
    for (const { address, data, topics } of (jsonMember(receipt, 'logs') ?? []) as readonly Log[]) {
      // An approval has its owner and its spender in the same places, and so gets them as from and
      // to. That is why received payments are filtered by type.
      const [topic = '', from = '', recipient = ''] = topics;
      const sides = { from: base58(from), to: base58(recipient) };
      this.#events.push({
        parties: Object.values(sides),
        json: {
          ...sides,
          transaction_id: txId,
          token_info: { address: base58(address), ...(await this.#contracts.token(address)) },
          block_timestamp: timestampMs,
          type: eventTypes[topic],
          value: BigInt(data).toString(),
        },
      });
    }
  }

  /**
   * Gives the addresses in Tron's hex form, as the raw data of a transaction has them, so that the
   * parties can be converted alike.
   */
  async #internalOf(evmHash: string) {
    const calls = await this.#contracts.innerCalls(evmHash);
    return calls.map(({ from, to, value }) => ({
      from_address: hexAddress(base58(from)),
      to_address: hexAddress(base58(to)),
      data: { note: '63616c6c', rejected: false, call_value: { _: Number(value) } },
    }));
  }
}
