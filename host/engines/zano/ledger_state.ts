/*
 * Replays the lines of a ledger into the coins, aliases and histories that follow from them. Each
 * line goes through `add`, which skips what can't be read, what is there already and what
 * `refusalOf` turns down, then resolves the coin ids to coins and books the result. The maps
 * change together in `#take`, so a refused line leaves no trace in them.
 */
import { zanoAssetId } from '#/core/assets/zano_asset_id';
import { sha256 } from '#/core/crypto/sha256';
import { readRecord, type TransactionRecord } from './ledger_record';
import type { Amount, Coin, Transaction, TransactionRequest } from './transaction';

/**
 * What the lines of the ledger add up to. Whoever reads them in their order comes to the same result: of two
 * transactions that spend one coin, the first counts and the other never happened.
 */
export class LedgerState {
  readonly #transactions = new Map<string, Transaction>();
  readonly #byAddress = new Map<string, Transaction[]>();
  /**
   * By coin id, which is the id of the transaction and the place among its outputs, such as
   * `<id>:0`.
   */
  readonly #unspent = new Map<string, Coin>();
  readonly #aliases = new Map<string, Transaction>();
  #extraBlocks = 0;

  get extraBlocks(): number {
    return this.#extraBlocks;
  }

  /** Each alias with the transaction that registered it. */
  get aliases(): ReadonlyMap<string, Transaction> {
    return this.#aliases;
  }

  /** In the order of the ledger. */
  transactionsOf(address: string): readonly Transaction[] {
    return this.#byAddress.get(address) ?? [];
  }

  has(transactionId: string): boolean {
    return this.#transactions.has(transactionId);
  }

  /** Why the ledger doesn't take it; null when it does. */
  refusalOf({ inputs, outputs, fee = 0n, payer, alias }: TransactionRequest): string | null {
    const spent = inputs.flatMap((id) => this.#unspent.get(id) ?? []);
    // An unknown or spent id finds no coin, and an id named twice finds the same object twice,
    // which the set holds once. So inputs `[a, a]` give 1 against 2 and are refused as well.
    if (new Set(spent).size < inputs.length) {
      return 'a coin of this transaction is spent already';
    }
    if (alias && this.#aliases.has(alias)) {
      return 'the alias is taken';
    }
    return payer && !covers(spent, [...outputs, { assetId: zanoAssetId, amount: fee }])
      ? 'the transaction gives more than it takes'
      : null;
  }

  add(line: string): void {
    const record = readRecord(line);
    if (!record) {
      return;
    }
    if ('blocks' in record) {
      this.#extraBlocks += record.blocks;
    } else if (!this.has(transactionIdOf(line)) && this.refusalOf(record) === null) {
      // The inputs have to be looked up before `#take` deletes them from the unspent coins.
      this.#take(this.#read(record, line));
    }
  }

  /**
   * The defaults stand before `details`, so a field that the line leaves out gets its default and
   * one that it has wins.
   */
  #read({ time, nonce: _, inputs, outputs, ...details }: TransactionRecord, line: string): Transaction {
    const id = transactionIdOf(line);
    return {
      fee: 0n,
      payer: null,
      comment: '',
      paymentId: '',
      showsPayer: false,
      showsReceivers: false,
      alias: null,
      ...details,
      id,
      time: new Date(time),
      inputs: inputs.flatMap((coin) => this.#unspent.get(coin) ?? []),
      outputs: outputs.map((output, index) => ({ ...output, id: `${id}:${index}` })),
      size: line.length,
    };
  }

  #take(transaction: Transaction): void {
    this.#transactions.set(transaction.id, transaction);
    for (const { id } of transaction.inputs) {
      this.#unspent.delete(id);
    }
    for (const coin of transaction.outputs) {
      this.#unspent.set(coin.id, coin);
    }
    if (transaction.alias) {
      this.#aliases.set(transaction.alias, transaction);
    }
    // The set lists a transaction once for an address that both spends and gets change.
    for (const owner of new Set([...transaction.inputs, ...transaction.outputs].map((coin) => coin.owner))) {
      const transactions = this.#byAddress.get(owner);
      if (transactions) {
        transactions.push(transaction);
      } else {
        this.#byAddress.set(owner, [transaction]);
      }
    }
  }
}

/**
 * The id is the hash of the whole line, so a line written twice counts once, and two equal
 * payments need different nonces to both count.
 */
export function transactionIdOf(line: string): string {
  return Buffer.from(sha256(Buffer.from(line))).toString('hex');
}

function covers(taken: readonly Amount[], given: readonly Amount[]): boolean {
  const left = new Map<string, bigint>();
  const add = (assetId: string, amount: bigint) => left.set(assetId, (left.get(assetId) ?? 0n) + amount);
  for (const { assetId, amount } of taken) {
    add(assetId, amount);
  }
  for (const { assetId, amount } of given) {
    add(assetId, -amount);
  }
  return [...left.values()].every((amount) => amount >= 0n);
}
