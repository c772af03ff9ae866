import { token } from '#/toolkit/locator';
import type { Result } from '../error/result';
import type { Contact } from './contact';
import type { AddContactParams, UpdateContactParams } from './contact_params';

/** The address book of the loaded profile. No two contacts of a coin have the same address. */
export interface ContactRepository {
  /** In the order of `compareContacts`. */
  list(): Promise<Result<readonly Contact[]>>;
  add(params: AddContactParams): Promise<Result<Contact>>;
  update(params: UpdateContactParams): Promise<Result<Contact>>;
  /** False when there is no such contact. */
  remove(id: string): Promise<Result<boolean>>;
}

export const contactRepositoryToken = token<ContactRepository>('ContactRepository');
