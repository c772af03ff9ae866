/*
 * Fetches the contacts through the repository and passes its `Result` on as it is; callers get at
 * it by the token, without knowing about storage.
 */
import { token } from '#/toolkit/locator';
import type { Result } from '../error/result';
import type { Contact } from './contact';
import type { ContactRepository } from './contact_repository';

export class ListContacts {
  readonly #repository: ContactRepository;

  constructor(repository: ContactRepository) {
    this.#repository = repository;
  }

  call(): Promise<Result<readonly Contact[]>> {
    return this.#repository.list();
  }
}

export const listContactsToken = token<ListContacts>('ListContacts');
