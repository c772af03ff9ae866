import { token } from '#/toolkit/locator';
import type { Result } from '../error/result';
import type { Contact } from './contact';
import type { AddContactParams } from './contact_params';
import type { ContactRepository } from './contact_repository';

export class AddContact {
  readonly #repository: ContactRepository;

  constructor(repository: ContactRepository) {
    this.#repository = repository;
  }

  call(params: AddContactParams): Promise<Result<Contact>> {
    return this.#repository.add(params);
  }
}

export const addContactToken = token<AddContact>('AddContact');
