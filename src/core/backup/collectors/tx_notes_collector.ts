/*
 * Translates a payment note between its table row and its record, while the base class reads the
 * table, matches wallets and writes.
 */
import type { TransactionKey } from '../../database/change_rows';
import { TransactionNote } from '../../notes/transaction_note';
import type { JsonObject } from '../../utils/json_object';
import { txNotesSection } from '../format/sections/payment_sections';
import { WalletRowsCollector } from './wallet_rows_collector';

/** The user's notes on payments. */
export class TxNotesCollector extends WalletRowsCollector<TransactionNote> {
  readonly codec = txNotesSection;

  /**
   * The time travels as a number of milliseconds, as JSON has no dates.
   */
  protected contentOf({ note, updatedAt }: TransactionNote): JsonObject {
    return { text: note, updatedAtMs: updatedAt.getTime() };
  }

  /**
   * Keeps the time from the record, not that of the restore.
   */
  protected rowOf(key: TransactionKey, { text, updatedAtMs }: JsonObject): TransactionNote {
    return new TransactionNote({ ...key, note: String(text), updatedAt: new Date(Number(updatedAtMs)) });
  }
}
