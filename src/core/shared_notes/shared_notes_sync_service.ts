import { token } from '#/toolkit/locator';
import { Value } from '#/toolkit/value';

/** What somebody else who holds the same wallet has noted. */
export class CoHolderNote extends Value<{
  /** Empty when they gave no name. */
  readonly author: string;
  readonly note: string;
  /** Milliseconds since 1970. */
  readonly updatedAt: number;
}> {}

export interface NoteEdit {
  readonly txId: string;
  /** Empty when deleted. */
  readonly note: string;
  readonly deleted: boolean;
}

/** Shares the notes of the open wallet with all who hold it, if they want that. */
export interface SharedNotesSyncService {
  isEnabledForSession(): boolean;
  /** The newest note of each of the others, newest first. */
  coHolderNotesFor(txId: string): Promise<readonly CoHolderNote[]>;
  /** Returns at once. The edit counts as one of the wallet that is open now. */
  recordLocalEdit(edit: NoteEdit): void;
}

export const sharedNotesSyncServiceToken = token<SharedNotesSyncService>('SharedNotesSyncService');
