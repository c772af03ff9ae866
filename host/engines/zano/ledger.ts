import { randomBytes } from 'node:crypto';
import { open } from 'node:fs/promises';
import { dirname } from 'node:path';
import { Turns } from '#/toolkit/turns';
import { syncFolder } from '../../storage/atomic_file';
import { EngineRefusal } from '../engine_refusal';
import { type LedgerRecord, writeRecord } from './ledger_record';
import { LedgerState, transactionIdOf } from './ledger_state';
import type { Transaction, TransactionRequest } from './transaction';

const firstBlock = Date.UTC(2020, 0, 1);
const minute = 60_000;

/** After so many blocks, its own one counted, a coin can be spent. */
export const unlockConfirmations = 10;

/**
 * The chain that all practice wallets of one data folder share: a file to which every process only appends. It needs
 * no lock, because the order of its lines decides, and what a killed process leaves half written counts for nothing.
 */
export class Ledger {
  readonly #path: string;
  readonly #blockTime: () => number | undefined;
  readonly #turns = new Turns();
  readonly #state = new LedgerState();
  #readTo = 0;
  #lastExtraBlock = Date.now();

  /** Time makes a block a minute. With a shorter `blockTime`, in milliseconds, more of them are added. */
  constructor(path: string, blockTime: () => number | undefined = () => minute) {
    this.#path = path;
    this.#blockTime = blockTime;
  }

  /** Of the latest block. */
  height(): Promise<number> {
    return this.#turns.take(() => this.#catchUp());
  }

  /** As of the latest call of `height` or `submit`. */
  transactionsOf(address: string): readonly Transaction[] {
    return this.#state.transactionsOf(address);
  }

  /** Each alias with the transaction that registered it, as of the latest call of `height`. */
  get aliases(): ReadonlyMap<string, Transaction> {
    return this.#state.aliases;
  }

  /** Gives the transaction's id. Nothing can undo it when the promise resolves. */
  submit(request: TransactionRequest, confirmations = 0): Promise<string> {
    return this.#turns.take(async () => {
      const height = (await this.#catchUp()) + 1 - confirmations;
      const refusal = this.#state.refusalOf(request);
      if (refusal !== null) {
        throw new EngineRefusal(refusal);
      }
      const nonce = randomBytes(8).toString('hex');
      const id = transactionIdOf(await this.#append({ ...request, time: Date.now(), height, nonce }));
      await this.#read();
      if (!this.#state.has(id)) {
        throw new EngineRefusal('another process has spent a coin of this transaction');
      }
      return id;
    });
  }

  async #catchUp(): Promise<number> {
    const blockTime = this.#blockTime() ?? minute;
    const blocks = blockTime < minute ? Math.floor((Date.now() - this.#lastExtraBlock) / blockTime) : 0;
    if (blocks > 0) {
      await this.#append({ blocks });
    }
    if (blocks > 0 || blockTime >= minute) {
      this.#lastExtraBlock = Date.now();
    }
    await this.#read();
    return Math.floor((Date.now() - firstBlock) / minute) + this.#state.extraBlocks;
  }

  async #append(record: LedgerRecord): Promise<string> {
    const line = writeRecord(record);
    const file = await open(this.#path, 'a', 0o600);
    try {
      // The break before it ends what a crash may have left half written.
      await file.appendFile(`\n${line}\n`);
      await file.sync();
    } finally {
      await file.close();
    }
    await syncFolder(dirname(this.#path));
    return line;
  }

  async #read(): Promise<void> {
    const file = await open(this.#path, 'a+', 0o600);
    try {
      const { size } = await file.stat();
      const { buffer } = await file.read(Buffer.alloc(size - this.#readTo), 0, null, this.#readTo);
      const length = buffer.lastIndexOf('\n') + 1;
      this.#readTo += length;
      for (const line of buffer.toString('utf8', 0, length).split('\n')) {
        this.#state.add(line);
      }
    } finally {
      await file.close();
    }
  }
}
