import type { TransactionRequest } from './transaction';

export interface TransactionRecord extends TransactionRequest {
  /** Milliseconds since 1970. */
  readonly time: number;
  readonly height: number;
  /** Tells apart what is otherwise the same. */
  readonly nonce: string;
}

/** A line of the ledger: a transaction, or blocks beyond those that time makes. */
export type LedgerRecord = TransactionRecord | { readonly blocks: number };

const amounts = new Set(['amount', 'fee']);

export function writeRecord(record: LedgerRecord): string {
  return JSON.stringify(record, (_, value) => (typeof value === 'bigint' ? `${value}` : value));
}

/** Null for a line that a crash cut off. */
export function readRecord(line: string): LedgerRecord | null {
  try {
    return JSON.parse(line, (name, value) => (amounts.has(name) ? BigInt(value) : value));
  } catch {
    return null;
  }
}
