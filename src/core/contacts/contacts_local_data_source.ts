import type { ProfileBound } from '../profile_bound/profile_bound';
import { boundServiceToken } from '../profile_bound/profile_manifest';
import type { ContactsChange, ContactsFile, StoredContacts } from './contacts_file';

/** The stored address book of the loaded profile. What was begun for one profile ends in that one's file. */
export class ContactsLocalDataSource implements ProfileBound {
  readonly #openFile: () => ContactsFile;
  #file: ContactsFile;

  /** `openFile` answers the file of the profile that is loaded at that moment. */
  constructor(openFile: () => ContactsFile) {
    this.#openFile = openFile;
    this.#file = openFile();
  }

  /** Fails while the file can't be read: an empty book would mean that the user has deleted everybody. */
  readAll(): Promise<StoredContacts> {
    return this.#file.read();
  }

  /** Writes the whole book, as `edit` makes it of the stored one. What `edit` throws, the caller gets. */
  writeAll<T>(edit: (contacts: StoredContacts) => ContactsChange<T>): Promise<T> {
    return this.#file.change(edit);
  }

  async resetForProfile(): Promise<void> {
    this.#file = this.#openFile();
  }
}

export const contactsLocalDataSourceToken =
  boundServiceToken<ContactsLocalDataSource>('ContactsLocalDataSource');
