import { Value } from '#/toolkit/value';
import type { SharedNoteRow } from '../database/shared_notes_data_source';

/** What somebody else who holds the same wallet has noted. */
export class CoHolderNote extends Value<{
  /** Empty when they gave no name. */
  readonly author: string;
  readonly note: string;
  /** Milliseconds since 1970. */
  readonly updatedAt: number;
}> {}

/** The newest note of each author, newest first: somebody with two devices is one person. */
export function groupCoHolderNotes(rows: readonly SharedNoteRow[]): CoHolderNote[] {
  const newest = new Map<string, SharedNoteRow>();
  for (const row of rows) {
    const known = newest.get(row.author);
    if (!row.deleted && row.note !== '' && (!known || row.updatedAt > known.updatedAt)) {
      newest.set(row.author, row);
    }
  }
  return [...newest.values()]
    .map(({ author, note, updatedAt }) => new CoHolderNote({ author, note, updatedAt }))
    .sort((one, other) => other.updatedAt - one.updatedAt);
}
