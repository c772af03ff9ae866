/*
 * Deletes the note of one transaction through the repository. Callers give only the transaction
 * id, since the wallet comes from the session.
 */
import { token } from '#/toolkit/locator';
import type { Result } from '../error/result';
import type { NoteRepository } from './note_repository';

export class DeleteNote {
  readonly #repository: NoteRepository;

  constructor(repository: NoteRepository) {
    this.#repository = repository;
  }

  call(txId: string): Promise<Result<void>> {
    return this.#repository.deleteNote(txId);
  }
}

export const deleteNoteToken = token<DeleteNote>('DeleteNote');
