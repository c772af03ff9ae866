/*
 * Hands changed details of a contact to the repository and returns its `Result`. The input is
 * checked and the contact looked up there, so a refusal arrives as a failed `Result`.
 */
import { token } from '#/toolkit/locator';
import type { Result } from '../error/result';
import type { Contact } from './contact';
import type { UpdateContactParams } from './contact_params';
import type { ContactRepository } from './contact_repository';

export class UpdateContact {
  readonly #repository: ContactRepository;

  constructor(repository: ContactRepository) {
    this.#repository = repository;
  }

  call(params: UpdateContactParams): Promise<Result<Contact>> {
    return this.#repository.update(params);
  }
}

export const updateContactToken = token<UpdateContact>('UpdateContact');
