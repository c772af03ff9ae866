import type { Contact } from '#/core/contacts/contact';
import { Value } from '#/toolkit/value';

export class ContactsState extends Value<{
  /** In the order of `compareContacts`. */
  readonly contacts: readonly Contact[];
  readonly loading: boolean;
  /** Why the last load failed. */
  readonly error: string | null;
}> {
  static override readonly oneShotFields = { error: null };
  static readonly initial = new ContactsState({ contacts: [], loading: false, error: null });

  /** The list is empty because the book is still being read, or could not be. */
  get isUnknown(): boolean {
    return this.contacts.length === 0 && (this.loading || this.error !== null);
  }
}
