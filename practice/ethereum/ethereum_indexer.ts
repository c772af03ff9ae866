/*
 * Keeps a history of transactions, token transfers and inner calls that it reads block by block
 * from a chain. Both kinds of question, `received` and `answer`, first catch up with the chain's
 * height and then filter the same three lists. Reading is queued, so that questions asked at once
 * don't read over each other. Confirmations aren't stored but counted from the height at the time
 * of the answer.
 */
import { jsonMember } from '#/core/utils/json_member';
import type { ReceivedPayment } from '../services/paying_chain';
import { ContractFacts, type ContractRunner } from './contract_facts';

const transferTopic = '0xddf252ad1be2c89b69c2b068fc378daa952ba7f163c4a11628f55a4df523b3ef';

type Action = 'txlist' | 'tokentx' | 'txlistinternal';
type Item = Readonly<Record<string, string>>;

interface ChainTransaction {
  readonly hash: string;
  readonly from: string;
  readonly to: string;
  readonly value: string;
  readonly input: string;
}

interface Receipt {
  readonly transactionHash: string;
  readonly gasUsed: string;
  readonly effectiveGasPrice: string;
  readonly status: string;
  readonly logs: readonly {
    readonly address: string;
    readonly topics: readonly string[];
    readonly data: string;
  }[];
}

interface IndexedChain extends ContractRunner {
  readonly height: number;
}

/** What the accounts of a chain did, read from the chain itself and told in the language of Etherscan. */
export class EthereumIndexer {
  readonly #chain: IndexedChain;
  /**
   * Newest first, since entries are put in at the front while blocks are read in rising order.
   */
  readonly #items: Record<Action, Item[]> = { txlist: [], tokentx: [], txlistinternal: [] };
  readonly #contracts: ContractFacts;
  #height: number;
  #reading = Promise.resolve();

  constructor(chain: IndexedChain) {
    this.#chain = chain;
    this.#contracts = new ContractFacts(chain);
    // Reading starts with the block after this one; what came earlier stays out of the history.
    this.#height = chain.height;
  }

  /** The oldest first. */
  async received(address: string): Promise<ReceivedPayment[]> {
    await this.#catchUp();
    // All three lists count, without failed entries and those that moved nothing. An entry without
    // `contractAddress` is a payment in the chain's own coin. At height 24_000_007 a payment of
    // block 24_000_005 has 7 - 5 + 1 = 3 confirmations.
    return Object.values(this.#items)
      .flat()
      .filter(
        ({ isError, to, value }) =>
          to === address.toLowerCase() && isError !== '1' && BigInt(value ?? 0) > 0n,
      )
      .map(({ blockNumber, contractAddress = null, hash = '', value }) => ({
        txId: hash,
        contract: contractAddress,
        amount: BigInt(value ?? 0),
        confirmations: this.#height - Number(blockNumber) + 1,
      }))
      .sort((one, other) => other.confirmations - one.confirmations);
  }

  async answer(query: URLSearchParams): Promise<unknown> {
    await this.#catchUp();
    const address = (query.get('address') ?? '').toLowerCase();
    const size = Number(query.get('offset'));
    // Pages count from 1: page 2 with an offset of 10 starts at 10 and ends before 20. If both are
    // left out, the size is 0 and the result is empty.
    const start = (Number(query.get('page')) - 1) * size;
    const result = this.#items[query.get('action') as Action]
      .filter(({ from, to }) => from === address || to === address)
      .slice(start, start + size)
      .map((item) => ({ ...item, confirmations: `${this.#height - Number(item.blockNumber) + 1}` }));
    return result.length > 0
      ? { status: '1', message: 'OK', result }
      : { status: '0', message: 'No transactions found', result };
  }

  /**
   * Each call waits for the reading before it. Otherwise two loops would advance the same height,
   * and one could answer while the other was still fetching a block.
   */
  #catchUp(): Promise<void> {
    this.#reading = this.#reading.then(() => this.#readNewBlocks());
    return this.#reading;
  }

  async #readNewBlocks(): Promise<void> {
    // Compares with the chain's height anew each time round, so blocks mined during the reading
    // are read as well.
    while (this.#height < this.#chain.height) {
      this.#height += 1;
      await this.#readBlock(`0x${this.#height.toString(16)}`);
    }
  }

  async #readBlock(number: string): Promise<void> {
    // `true` asks for whole transactions instead of their hashes alone; the loop below needs their
    // fields.
    const block = await this.#chain.call('eth_getBlockByNumber', number, true);
    const receipts = (await this.#chain.call('eth_getBlockReceipts', number)) as readonly Receipt[];
    const time = {
      blockNumber: decimal(number),
      timeStamp: decimal(String(jsonMember(block, 'timestamp'))),
    };
    for (const transaction of jsonMember(block, 'transactions') as readonly ChainTransaction[]) {
      const receipt = receipts.find(({ transactionHash }) => transactionHash === transaction.hash);
      if (receipt) {
        // Awaited one by one, which keeps the lists in the order of the chain.
        await this.#readTransaction(transaction, receipt, time);
      }
    }
  }

  async #readTransaction(transaction: ChainTransaction, receipt: Receipt, time: Item): Promise<void> {
    const { from, hash, input, to, value } = transaction;
    // The flag is the reverse of the receipt's status: "0x1" is success and gives "0".
    const failed = receipt.status === '0x1' ? '0' : '1';
    const common = {
      ...time,
      hash,
      gasUsed: decimal(receipt.gasUsed),
      gasPrice: decimal(receipt.effectiveGasPrice),
    };
    // Failed transactions are listed too, with their flag. One that creates a contract has no
    // recipient, which becomes an empty text.
    this.#items.txlist.unshift({
      ...common,
      from,
      to: to ?? '',
      value: decimal(value),
      input,
      isError: failed,
    });
    for (const { address, data, topics } of receipt.logs) {
      // Topics are words of 64 digits, so an address is the last 40 of them. The amount isn't a
      // topic but the log's data.
      const [topic, sender = '', recipient = ''] = topics;
      if (topic === transferTopic) {
        const { decimals, symbol } = await this.#contracts.token(address);
        this.#items.tokentx.unshift({
          ...common,
          contractAddress: address,
          tokenSymbol: symbol,
          tokenDecimal: `${decimals}`,
          from: `0x${sender.slice(-40)}`,
          to: `0x${recipient.slice(-40)}`,
          value: decimal(data),
        });
      }
    }
    // A transaction without call data isn't traced, which spares a request for each plain payment.
    const calls = input === '0x' ? [] : await this.#contracts.innerCalls(hash);
    for (const call of calls.filter(({ value }) => value > 0n)) {
      this.#items.txlistinternal.unshift({ ...time, hash, ...call, value: `${call.value}`, isError: failed });
    }
  }
}

/**
 * Goes through `BigInt` because amounts in wei soon exceed what a `number` holds exactly: 10 ** 18
 * is already above 2 ** 53.
 */
function decimal(hexadecimal: string): string {
  return BigInt(hexadecimal).toString();
}
