import { randomBytes } from 'node:crypto';
import type { Output } from '@bitauth/libauth';
import { BroadcastStream, type Stream } from '#/toolkit/stream';
import type { ReceivedPayment } from '../../services/paying_chain';
import { bitcoinRules } from './bitcoin_rules';
import type { ChainRules, ChainTransaction } from './chain_rules';
import { checkTransaction } from './check_transaction';
import { mineHeader } from './mine_header';
import { scriptHashOf, sumOf, TransactionIndex } from './transaction_index';
import { TransactionRefusal } from './transaction_refusal';

interface Block {
  readonly header: string;
  /** Ids; the first one is the miner's. */
  readonly transactions: readonly string[];
}

export interface HistoryEntry {
  readonly id: string;
  /** 0 when it waits for a block, -1 when a coin that it spends waits too. */
  readonly height: number;
}

/**
 * The chain behind one or more local servers, for Bitcoin or with `bitcoinCashRules`. Strangers pay with coins out of
 * nothing; from a wallet it takes only what real nodes would.
 *
 *     const chain = new LocalChain(bitcoinCashRules);
 *     const server = await startServer(new ElectrumServer(chain));
 *     chain.pay(address, 50_000n); // waits for a block
 *     chain.mine(3); // now it has three confirmations
 *     chain.replaceBlocks(3); // now it waits again
 *     chain.forgetUnconfirmed(); // now it never was
 */
export class LocalChain {
  readonly #firstHeight: number;
  readonly #firstTime = now();
  readonly #blocks: Block[] = [];
  readonly #index = new TransactionIndex();
  readonly #changes = new BroadcastStream<void>();

  /** Blocks up to the first height are well formed, but nobody mined them. */
  constructor(
    readonly rules: ChainRules = bitcoinRules,
    firstHeight = 960_000,
  ) {
    this.#firstHeight = firstHeight;
  }

  get changes(): Stream<void> {
    return this.#changes;
  }

  get height(): number {
    return this.#firstHeight + this.#blocks.length;
  }

  /** The 80 bytes of a block's header in hexadecimal. */
  header(height: number): string {
    return (
      this.rules.genuineHeaders[height] ??
      this.#blockAt(height)?.header ??
      oldHeader(height, this.#firstTime - (this.#firstHeight - height) * 600)
    );
  }

  /** Ids of the transactions in a mined block. */
  transactionsAt(height: number): readonly string[] {
    return this.#blockAt(height)?.transactions ?? [];
  }

  transaction(id: string): ChainTransaction | null {
    return this.#index.get(id);
  }

  feeOf(id: string): bigint {
    return this.#index.feeOf(id);
  }

  /** What touches a script, the oldest first, as far as a node at this height knows. */
  historyOf(scriptHash: string, tip = this.height): HistoryEntry[] {
    const entries = this.#index.touching(scriptHash).map((id) => ({ id, height: this.#index.heightOf(id) }));
    const position = ({ id, height }: HistoryEntry) => this.transactionsAt(height).indexOf(id);
    const mined = entries.filter(({ height }) => height > 0 && height <= tip);
    mined.sort((one, other) => one.height - other.height || position(one) - position(other));
    return [...mined, ...entries.filter(({ height }) => height <= 0)];
  }

  /** What a transaction adds to the money of a script; below 0 when it takes some. Coins with tokens don't count. */
  changeOf(scriptHash: string, id: string): bigint {
    const { inputs = [], outputs = [] } = this.transaction(id) ?? {};
    const sum = (coins: readonly Output[]) =>
      sumOf(coins.filter((coin) => !coin.token && scriptHashOf(coin) === scriptHash));
    return sum(outputs) - sum(inputs.flatMap((outpoint) => this.#index.coinAt(outpoint) ?? []));
  }

  /** What somebody who never spends anything got, the oldest first. */
  paymentsTo(address: string): { readonly amount: bigint; readonly fee: bigint }[] {
    return this.received(address).map(({ amount, txId }) => ({ amount, fee: this.feeOf(txId) }));
  }

  /** The same with what a service asks for. */
  received(address: string): ReceivedPayment[] {
    const script = scriptHashOf({ lockingBytecode: this.#scriptOf(address), valueSatoshis: 0n });
    return this.historyOf(script).map(({ height, id }) => ({
      txId: id,
      contract: null,
      amount: this.changeOf(script, id),
      confirmations: height > 0 ? this.height - height + 1 : 0,
    }));
  }

  /** A stranger's payment, which waits for a block. Gives its id. */
  pay(address: string, amount: bigint, token?: Output['token']): string {
    const script = this.#scriptOf(address);
    const change = { valueSatoshis: 7_654_321n, lockingBytecode: someonesScript() };
    const payment = { valueSatoshis: amount, lockingBytecode: script, token };
    return this.#add(this.rules.read(this.rules.writeStrangersPayment([change, payment])));
  }

  /** Takes a transaction as nodes do, or throws a `TransactionRefusal`. Gives its id. */
  submit(raw: string): string {
    const transaction = this.#read(raw);
    for (const rival of checkTransaction(transaction, this.#index, this.rules)) {
      this.#index.forget(rival);
    }
    return this.#add(transaction);
  }

  /** All that waits goes into the first of the new blocks. */
  mine(count = 1): void {
    for (let block = 0; block < count; block += 1) {
      const waiting = this.#index.waiting();
      this.#mineBlock(waiting);
      this.#index.place(waiting, this.height);
    }
    this.#changes.emit();
  }

  /** As many blocks and one more take the place of the last ones. What stood in them waits for a block again. */
  replaceBlocks(count: number): void {
    const replaced = this.#blocks.splice(-count);
    this.#index.place(
      replaced.flatMap(({ transactions }) => transactions),
      null,
    );
    for (let block = 0; block <= replaced.length; block += 1) {
      this.#mineBlock([]);
    }
    this.#changes.emit();
  }

  forgetUnconfirmed(): void {
    for (const id of this.#index.waiting()) {
      this.#index.forget(id);
    }
    this.#changes.emit();
  }

  #scriptOf(address: string): Uint8Array {
    const script = this.rules.scriptOf(address);
    if (!script) {
      throw new TransactionRefusal(`"${address}" is no address of this chain.`);
    }
    return script;
  }

  #blockAt(height: number): Block | undefined {
    return this.#blocks[height - this.#firstHeight - 1];
  }

  #mineBlock(waiting: readonly string[]): void {
    const transactions = [randomBytes(32).toString('hex'), ...waiting];
    this.#blocks.push({ header: mineHeader(this.header(this.height), transactions, now()), transactions });
  }

  #read(raw: string): ChainTransaction {
    try {
      return this.rules.read(raw);
    } catch (error) {
      throw new TransactionRefusal('TX decode failed', { cause: error });
    }
  }

  #add(transaction: ChainTransaction): string {
    this.#index.add(transaction);
    this.#changes.emit();
    return transaction.id;
  }
}

function someonesScript(): Uint8Array {
  return Buffer.concat([Buffer.from('76a914', 'hex'), randomBytes(20), Buffer.from('88ac', 'hex')]);
}

function oldHeader(height: number, time: number): string {
  const header = Buffer.alloc(80);
  header.writeUInt32LE(1, 0);
  header.writeUInt32LE(time, 68);
  header.writeUInt32LE(height, 76);
  return header.toString('hex');
}

function now(): number {
  return Math.trunc(Date.now() / 1000);
}
