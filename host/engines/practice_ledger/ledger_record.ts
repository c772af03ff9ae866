import type { FirstBlock } from './ledger_rules';
import type { LedgerRequest } from './ledger_transaction';

export interface TransactionRecord<Output> extends LedgerRequest<Output> {
  /** Milliseconds since 1970. */
  readonly time: number;
  readonly height: number;
  /** Tells apart what is otherwise the same. */
  readonly nonce: string;
}

/**
 * A line of the ledger: a transaction, where the chain began, blocks beyond those that time makes, since when time makes
 * none, or the mark of an address that a wallet here has.
 */
export type LedgerRecord<Output> =
  | TransactionRecord<Output>
  | { readonly firstBlock: FirstBlock }
  | { readonly blocks: number }
  | { readonly heldSince: number }
  | { readonly wallet: string };

const amounts = new Set(['amount', 'fee']);

export function writeRecord(record: object): string {
  return JSON.stringify(record, (_, value) => (typeof value === 'bigint' ? `${value}` : value));
}

/** Null for a line that a crash cut off. */
export function readRecord<Output>(line: string): LedgerRecord<Output> | null {
  try {
    return JSON.parse(line, (name, value) => (amounts.has(name) ? BigInt(value) : value));
  } catch {
    return null;
  }
}
