/*
 * Passes the params on as they are. Trimming, choosing the wallet and turning a blank note into a
 * deletion are all left to the repository.
 */
import { token } from '#/toolkit/locator';
import type { Result } from '../error/result';
import type { NoteRepository } from './note_repository';
import type { SaveNoteParams } from './save_note_params';

export class SaveNote {
  readonly #repository: NoteRepository;

  constructor(repository: NoteRepository) {
    this.#repository = repository;
  }

  call(params: SaveNoteParams): Promise<Result<void>> {
    return this.#repository.saveNote(params);
  }
}

export const saveNoteToken = token<SaveNote>('SaveNote');
