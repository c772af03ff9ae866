/*
 * Converts notes to rows and back. The time is kept as milliseconds since 1970, so it survives the
 * round trip exactly.
 */
import type { SqlRow } from '#/platform/databases/databases';
import { FormatException } from '#/toolkit/format_exception';
import { numberOf, textOf } from '../database/row_values';
import { TransactionNote } from './transaction_note';

/** A note as a row of "tx_notes". */
export const TransactionNoteModel = {
  toRow: ({ walletId, txId, note, updatedAt }: TransactionNote): SqlRow => ({
    wallet_id: walletId,
    tx_id: txId,
    note,
    updated_at: updatedAt.getTime(),
  }),

  fromRow(row: SqlRow): TransactionNote {
    const updatedAt = new Date(numberOf(row.updated_at));
    // `Date` doesn't throw for a number out of its range, 9e15 say, but becomes invalid, and its
    // time is NaN.
    if (Number.isNaN(updatedAt.getTime())) {
      throw new FormatException('"updated_at" is not a time');
    }
    return new TransactionNote({
      walletId: textOf(row.wallet_id),
      txId: textOf(row.tx_id),
      note: textOf(row.note),
      updatedAt,
    });
  },
} as const;
