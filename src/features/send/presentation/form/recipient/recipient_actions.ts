import type { Contact } from '#/core/contacts/contact';

/** The ways to say whom to pay. */
export interface RecipientActions {
  readonly startTyping: () => void;
  readonly stopTyping: () => void;
  readonly type: (text: string) => void;
  /** Takes what was copied elsewhere: an address, an alias or a link. */
  readonly enter: (text: string) => void;
  /** The same from the clipboard. */
  readonly paste: () => void;
  readonly clear: () => void;
  readonly pick: (contact: Contact) => void;
  readonly openAddressBook: () => void;
  readonly scan: () => void;
}
