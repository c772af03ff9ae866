import { randomBytes } from 'node:crypto';
import { open } from 'node:fs/promises';
import { dirname } from 'node:path';
import { sha256 } from '#/core/crypto/sha256';
import type { BroadcastAnswer } from '#/platform/engines/broadcast_answer';
import { Turns } from '#/toolkit/turns';
import { syncFolder } from '../../storage/atomic_file';
import { EngineRefusal } from '../engine_refusal';
import { writeRecord } from './ledger_record';
import type { FirstBlock, LedgerRules } from './ledger_rules';
import { LedgerState, transactionIdOf } from './ledger_state';
import type { LedgerRequest, LedgerTransaction } from './ledger_transaction';

/**
 * The chain that all practice wallets of one data folder share: a file to which every process only appends. It needs
 * no lock, because the order of its lines decides, and what a killed process leaves half written counts for nothing.
 */
export class PracticeLedger<Output extends { readonly owner: string }, Details extends object> {
  readonly #path: string;
  readonly #rules: LedgerRules<Output, Details>;
  readonly #blockTime: () => number | undefined;
  readonly #turns = new Turns();
  readonly #state: LedgerState<Output, Details>;
  #readTo = 0;
  #extraBlocks = 0;
  #lastExtraBlock = Date.now();

  /** With a `blockTime` that is shorter than the chain's own, in milliseconds, blocks are added to those of time. */
  constructor(
    path: string,
    rules: LedgerRules<Output, Details>,
    blockTime: () => number | undefined = () => undefined,
  ) {
    this.#path = path;
    this.#rules = rules;
    this.#blockTime = blockTime;
    this.#state = new LedgerState(rules);
  }

  /** Of the latest block. */
  height(): Promise<number> {
    return this.#turns.take(() => this.#catchUp());
  }

  /** By id, as of the latest call of `height` or `submit`. */
  get transactions(): ReadonlyMap<string, LedgerTransaction<Output> & Details> {
    return this.#state.transactions;
  }

  /** As of the latest call of `height` or `submit`. */
  transactionsOf(owner: string): readonly (LedgerTransaction<Output> & Details)[] {
    return this.#state.transactionsOf(owner);
  }

  /**
   * A transaction as the ledger would have it after a submission, as of the latest call of `height` or `submit`. Null when
   * it wouldn't take it.
   */
  preview(request: LedgerRequest<Output> & Partial<Details>, time: number, height: number) {
    return this.#state.preview({ ...request, time, height, nonce: '' });
  }

  /** Gives the transaction's id. Nothing can undo it when the promise resolves. */
  submit(request: LedgerRequest<Output> & Partial<Details>, confirmations = 0): Promise<string> {
    return this.#turns.take(async () => {
      const height = (await this.#catchUp()) + 1 - confirmations;
      if (request.id !== undefined && this.transactions.has(request.id)) {
        return request.id;
      }
      const record = { ...request, time: Date.now(), height, nonce: randomBytes(8).toString('hex') };
      const refusal = this.#state.refusalOf(record);
      if (refusal !== null) {
        throw new EngineRefusal(refusal);
      }
      const id = transactionIdOf(request, await this.#append(record));
      await this.#read();
      if (!this.transactions.has(id)) {
        throw new EngineRefusal('another process has spent a coin of this transaction');
      }
      return id;
    });
  }

  /** A submission whose refusal is an answer. */
  async offer(request: LedgerRequest<Output> & Partial<Details>): Promise<BroadcastAnswer> {
    try {
      await this.submit(request);
      return { outcome: 'accepted' };
    } catch (error) {
      if (error instanceof EngineRefusal) {
        return { outcome: 'refused', reason: error.message };
      }
      throw error;
    }
  }

  /** Lets `hasWallet` know the addresses of a wallet that is open. */
  addWallet(addresses: Iterable<string>): Promise<void> {
    return this.#turns.take(async () => {
      try {
        await this.#read();
        for (const wallet of new Set([...addresses].map(walletMarkOf))) {
          if (!this.#state.walletMarks.has(wallet)) {
            await this.#append({ wallet });
          }
        }
      } catch {
        // A full disk must not keep anybody from the wallet. The next opening adds them.
      }
    });
  }

  /** Whether a wallet of this ledger's folder has the address. Of 65,536 foreign ones it takes one for its own. */
  hasWallet(address: string): Promise<boolean> {
    return this.#turns.take(async () => {
      await this.#read();
      return this.#state.walletMarks.has(walletMarkOf(address));
    });
  }

  /** Adds blocks at once. */
  mine(blocks = 1): Promise<void> {
    return this.#turns.take(async () => {
      await this.#append({ blocks });
    });
  }

  /** From now on time makes no blocks, for no process: they come when they are mined. */
  holdBlocks(): Promise<void> {
    return this.#turns.take(async () => {
      await this.#append({ heldSince: Date.now() });
    });
  }

  async #catchUp(): Promise<number> {
    await this.#read();
    const firstBlock = this.#state.firstBlock ?? (await this.#begin());
    const usual = this.#rules.blockTime;
    const blockTime = this.#blockTime() ?? usual;
    // One that another process has added counts for all.
    if (blockTime >= usual || this.#extraBlocks < this.#state.extraBlocks) {
      this.#lastExtraBlock = Date.now();
    }
    const blocks = Math.floor((Date.now() - this.#lastExtraBlock) / blockTime);
    if (blocks > 0) {
      await this.#append({ blocks });
      this.#lastExtraBlock += blocks * blockTime;
      await this.#read();
    }
    this.#extraBlocks = this.#state.extraBlocks;
    const age = Math.min(Date.now(), this.#state.heldSince) - firstBlock.time;
    return firstBlock.height + Math.floor(age / usual) + this.#extraBlocks;
  }

  /** Of several processes that do it at once the first counts. */
  async #begin(): Promise<FirstBlock> {
    const firstBlock = this.#rules.firstBlock();
    await this.#append({ firstBlock });
    await this.#read();
    return this.#state.firstBlock ?? firstBlock;
  }

  async #append(record: object): Promise<string> {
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

/** Too short to prove later that a wallet was here which is gone. */
const walletMarkOf = (address: string) => Buffer.from(sha256(Buffer.from(address))).toString('hex', 0, 2);
