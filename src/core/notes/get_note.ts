/*
 * Reads the note of one transaction through the repository. A read that fails gives a failed
 * result, which is not the same as a successful null.
 */
import { token } from '#/toolkit/locator';
import type { Result } from '../error/result';
import type { NoteRepository } from './note_repository';
import type { TransactionNote } from './transaction_note';

export class GetNote {
  readonly #repository: NoteRepository;

  constructor(repository: NoteRepository) {
    this.#repository = repository;
  }

  call(txId: string): Promise<Result<TransactionNote | null>> {
    return this.#repository.getNote(txId);
  }
}

export const getNoteToken = token<GetNote>('GetNote');
