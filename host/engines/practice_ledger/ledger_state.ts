import { sha256 } from '#/core/crypto/sha256';
import { readRecord, type TransactionRecord, writeRecord } from './ledger_record';
import type { FirstBlock, LedgerRules } from './ledger_rules';
import type { LedgerCoin, LedgerTransaction } from './ledger_transaction';

/**
 * What the lines of the ledger add up to. Whoever reads them in their order comes to the same result: of two
 * transactions that spend one coin, the first counts and the other never happened.
 */
export class LedgerState<Output extends { readonly owner: string }, Details> {
  readonly #rules: LedgerRules<Output, Details>;
  readonly #transactions = new Map<string, LedgerTransaction<Output> & Details>();
  readonly #byOwner = new Map<string, (LedgerTransaction<Output> & Details)[]>();
  readonly #unspent = new Map<string, LedgerCoin<Output>>();
  readonly #walletMarks = new Set<string>();
  #firstBlock: FirstBlock | null = null;
  #extraBlocks = 0;
  #heldSince = Number.POSITIVE_INFINITY;

  constructor(rules: LedgerRules<Output, Details>) {
    this.#rules = rules;
  }

  /** Null while the ledger has none. */
  get firstBlock(): FirstBlock | null {
    return this.#firstBlock;
  }

  get extraBlocks(): number {
    return this.#extraBlocks;
  }

  /** Milliseconds since 1970. Time made no blocks after that. */
  get heldSince(): number {
    return this.#heldSince;
  }

  get walletMarks(): ReadonlySet<string> {
    return this.#walletMarks;
  }

  /** By id, in the order of the ledger. */
  get transactions(): ReadonlyMap<string, LedgerTransaction<Output> & Details> {
    return this.#transactions;
  }

  /** In the order of the ledger. */
  transactionsOf(owner: string): readonly (LedgerTransaction<Output> & Details)[] {
    return this.#byOwner.get(owner) ?? [];
  }

  /** Why the ledger doesn't take it; null when it does. */
  refusalOf(record: TransactionRecord<Output>): string | null {
    const transaction = this.#read(record, '');
    return new Set(transaction.inputs).size < record.inputs.length
      ? 'a coin of this transaction is spent already'
      : this.#rules.refusalOf(transaction, this.#transactions.values());
  }

  /** What it would be on the ledger. Null when the ledger doesn't take it. */
  preview(record: TransactionRecord<Output>): (LedgerTransaction<Output> & Details) | null {
    return this.refusalOf(record) === null ? this.#read(record, writeRecord(record)) : null;
  }

  add(line: string): void {
    const record = readRecord<Output>(line);
    if (!record) {
      return;
    }
    if ('blocks' in record) {
      this.#extraBlocks += record.blocks;
    } else if ('firstBlock' in record) {
      this.#firstBlock ??= record.firstBlock;
    } else if ('heldSince' in record) {
      this.#heldSince = Math.min(this.#heldSince, record.heldSince);
    } else if ('wallet' in record) {
      this.#walletMarks.add(record.wallet);
    } else if (!this.#transactions.has(transactionIdOf(record, line)) && this.refusalOf(record) === null) {
      this.#take(this.#read(record, line));
    }
  }

  #read(record: TransactionRecord<Output>, line: string): LedgerTransaction<Output> & Details {
    const { time, nonce: _, inputs, outputs, ...details } = record;
    const id = transactionIdOf(record, line);
    return {
      ...this.#rules.usualDetails,
      ...details,
      id,
      time: new Date(time),
      inputs: inputs.flatMap((coin) => this.#unspent.get(coin) ?? []),
      outputs: outputs.map((output, index) => ({ ...output, id: `${id}:${index}` })),
      size: line.length,
    };
  }

  #take(transaction: LedgerTransaction<Output> & Details): void {
    this.#transactions.set(transaction.id, transaction);
    for (const { id } of transaction.inputs) {
      this.#unspent.delete(id);
    }
    for (const coin of transaction.outputs) {
      this.#unspent.set(coin.id, coin);
    }
    for (const owner of new Set([...transaction.inputs, ...transaction.outputs].map((coin) => coin.owner))) {
      const transactions = this.#byOwner.get(owner);
      if (transactions) {
        transactions.push(transaction);
      } else {
        this.#byOwner.set(owner, [transaction]);
      }
    }
  }
}

export function transactionIdOf({ id }: { readonly id?: string }, line: string): string {
  return id ?? Buffer.from(sha256(Buffer.from(line))).toString('hex');
}
