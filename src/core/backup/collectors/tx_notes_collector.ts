import type { TransactionKey } from '../../database/change_rows';
import { TransactionNote } from '../../notes/transaction_note';
import type { JsonObject } from '../../utils/json_object';
import type { LiveRecord, RecordData } from '../format/records/record_set';
import { txNotesSection } from '../format/sections/payment_sections';
import type { WalletIdentityMap } from '../seeds/wallet_identity_map';
import { WalletRowsCollector } from './wallet_rows_collector';

/** The user's notes on payments. */
export class TxNotesCollector extends WalletRowsCollector<TransactionNote> {
  readonly codec = txNotesSection;

  protected contentOf({ note, updatedAt }: TransactionNote): JsonObject {
    return { text: note, updatedAtMs: updatedAt.getTime() };
  }

  protected rowOf(key: TransactionKey, { text, updatedAtMs }: JsonObject): TransactionNote {
    return new TransactionNote({ ...key, note: String(text), updatedAt: timeIn(updatedAtMs) });
  }

  /** A single note with such a time would keep all of them from being read. */
  protected override refusal(record: LiveRecord, held: RecordData, identities: WalletIdentityMap) {
    return Number.isNaN(timeIn(record.data.updatedAtMs).getTime())
      ? 'time out of range'
      : super.refusal(record, held, identities);
  }
}

function timeIn(updatedAtMs: unknown): Date {
  return new Date(Number(updatedAtMs));
}
