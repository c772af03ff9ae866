import type { Contact } from '#/core/contacts/contact';

/** The ways to say whom to pay. */
export interface RecipientActions {
  readonly startTyping: () => void;
  readonly stopTyping: () => void;
  readonly type: (text: string) => void;
  readonly paste: () => void;
  readonly clear: () => void;
  readonly pick: (contact: Contact) => void;
  readonly openAddressBook: () => void;
  readonly scan: () => void;
}
