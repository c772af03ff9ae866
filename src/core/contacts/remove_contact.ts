/*
 * Passes an id to the repository for removal. With `ContactRepositoryImpl`, a success holding
 * false means that no readable contact had this id.
 */
import { token } from '#/toolkit/locator';
import type { Result } from '../error/result';
import type { ContactRepository } from './contact_repository';

export class RemoveContact {
  readonly #repository: ContactRepository;

  constructor(repository: ContactRepository) {
    this.#repository = repository;
  }

  call(id: string): Promise<Result<boolean>> {
    return this.#repository.remove(id);
  }
}

export const removeContactToken = token<RemoveContact>('RemoveContact');
