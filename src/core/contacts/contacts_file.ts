import { type FileSystem, FileSystemError } from '#/platform/files/file_system';
import { Turns } from '#/toolkit/turns';
import { CacheException } from '../error/exceptions';
import { isJsonObject } from '../utils/json_object';
import { parseJsonOrNull } from '../utils/parse_json_or_null';
import { writeJson } from '../utils/write_json';

/** What stands in the file, contact by contact, also what this version can't read. */
export type StoredContacts = readonly unknown[];

export interface ContactsChange<T> {
  /** The same list as before: nothing is written. */
  readonly contacts: StoredContacts;
  readonly result: T;
}

/** One profile's "contacts.json". It is read once; changes replace it whole, one after the other. */
export class ContactsFile {
  readonly #files: FileSystem;
  readonly #path: () => Promise<string>;
  readonly #onDamaged: () => void;
  readonly #onNew: () => Promise<void>;
  readonly #turns = new Turns();
  #contacts: StoredContacts | null = null;

  /**
   * `onDamaged` hears that the book begins anew because the old one was no address book any more. `onNew` is called before
   * it begins empty, whatever the reason: who deletes all contacts leaves a file without any.
   */
  constructor(
    files: FileSystem,
    path: () => Promise<string>,
    onDamaged: () => void,
    onNew: () => Promise<void> = async () => {},
  ) {
    this.#files = files;
    this.#path = path;
    this.#onDamaged = onDamaged;
    this.#onNew = onNew;
  }

  read(): Promise<StoredContacts> {
    return this.#turns.take(() => this.#read());
  }

  change<T>(edit: (contacts: StoredContacts) => ContactsChange<T>): Promise<T> {
    return this.#turns.take(async () => {
      const before = await written(this.#read());
      const { contacts, result } = edit(before);
      if (contacts !== before) {
        await written(this.#write(contacts));
      }
      return result;
    });
  }

  async #read(): Promise<StoredContacts> {
    this.#contacts ??= await this.#load(await this.#path());
    return this.#contacts;
  }

  async #load(path: string): Promise<StoredContacts> {
    if (await this.#files.exists(path)) {
      const book = parseJsonOrNull(await this.#readText(path));
      if (isJsonObject(book) && Array.isArray(book.contacts)) {
        return book.contacts;
      }
      await this.#setAside(path);
    }
    await this.#onNew();
    return [];
  }

  /** Empty for bytes that are no text. */
  async #readText(path: string): Promise<string> {
    try {
      return await this.#files.readText(path);
    } catch (error) {
      if (error instanceof FileSystemError && error.code === 'BadEncoding') {
        return '';
      }
      throw error;
    }
  }

  /** The next change would write over contacts that somebody may still get out of it. */
  async #setAside(path: string): Promise<void> {
    let aside = `${path}.corrupt`;
    for (let copy = 2; await this.#files.exists(aside); copy++) {
      aside = `${path}.corrupt${copy}`;
    }
    await this.#files.rename(path, aside);
    this.#onDamaged();
  }

  async #write(contacts: StoredContacts): Promise<void> {
    await this.#files.writeText(await this.#path(), writeJson({ version: 2, contacts }));
    this.#contacts = contacts;
  }
}

async function written<T>(work: Promise<T>): Promise<T> {
  try {
    return await work;
  } catch (error) {
    throw new CacheException(`Failed to write contacts: ${error}`);
  }
}
