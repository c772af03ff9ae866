import { Value } from '#/toolkit/value';

export class TransactionDetailStarted extends Value {}

/** Looks how often the transaction is confirmed by now, and whether another device changed the note. */
export class TransactionDetailRefreshed extends Value {}

/** With the note as it was typed. A blank one clears it. */
export class TransactionDetailNoteSaved extends Value<{ note: string }> {}

export class TransactionDetailNoteCleared extends Value {}

export type TransactionDetailEvent =
  | TransactionDetailStarted
  | TransactionDetailRefreshed
  | TransactionDetailNoteSaved
  | TransactionDetailNoteCleared;
