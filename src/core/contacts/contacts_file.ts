import { type FileSystem, FileSystemError } from '#/platform/files/file_system';
import { Turns } from '#/toolkit/turns';
import { CacheException } from '../error/exceptions';
import type { AppPreferences } from '../preferences/stored_keys';
import { noteLostStore } from '../storage/note_lost_store';
import { errorType } from '../utils/error_type';
import { isJsonObject } from '../utils/json_object';
import { AppLogger } from '../utils/logger';
import { parseJsonOrNull } from '../utils/parse_json_or_null';
import { writeJson } from '../utils/write_json';

const hasContactsKey = 'has_contacts_v1';

/** What stands in the file, contact by contact, also what this version can't read. */
export type StoredContacts = readonly unknown[];

export interface ContactsChange<T> {
  /** The same list as before: nothing is written. */
  readonly contacts: StoredContacts;
  readonly result: T;
}

/** Why a book begins anew although there were contacts in it. A damaged one was set aside before. */
export type ContactsLoss = 'damaged' | 'missing';

/** One profile's "contacts.json". It is read once; changes replace it whole, one after the other. */
export class ContactsFile {
  readonly #files: FileSystem;
  readonly #path: () => Promise<string>;
  readonly #preferences: AppPreferences;
  readonly #onLoss: (loss: ContactsLoss) => void;
  readonly #turns = new Turns();
  #contacts: StoredContacts | null = null;

  /** `preferences` are those of the same profile. They know of the contacts when the file has gone. */
  constructor(
    files: FileSystem,
    path: () => Promise<string>,
    preferences: AppPreferences,
    onLoss: (loss: ContactsLoss) => void,
  ) {
    this.#files = files;
    this.#path = path;
    this.#preferences = preferences;
    this.#onLoss = onLoss;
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
    let loss: ContactsLoss | null = this.#preferences.getBool(hasContactsKey) ? 'missing' : null;
    if (await this.#files.exists(path)) {
      const book = parseJsonOrNull(await this.#readText(path));
      if (isJsonObject(book) && Array.isArray(book.contacts)) {
        await this.#noteWhetherAny(book.contacts);
        return book.contacts;
      }
      await this.#setAside(path);
      loss = 'damaged';
    }
    // Whatever the reason: who deletes all contacts leaves a file without any.
    await noteLostStore(this.#preferences, 'contacts');
    if (loss) {
      this.#onLoss(loss);
    }
    await this.#noteWhetherAny([]);
    return [];
  }

  /** Never fails: at worst nobody is told of a loss. */
  async #noteWhetherAny({ length }: StoredContacts): Promise<void> {
    const hasContacts = length > 0;
    if ((this.#preferences.getBool(hasContactsKey) ?? false) === hasContacts) {
      return;
    }
    try {
      await this.#preferences.setBool(hasContactsKey, hasContacts);
    } catch (error) {
      AppLogger.w(`Contacts: it could not be noted whether there are any (${errorType(error)}).`);
    }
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
  }

  async #write(contacts: StoredContacts): Promise<void> {
    await this.#files.writeText(await this.#path(), writeJson({ version: 2, contacts }));
    this.#contacts = contacts;
    await this.#noteWhetherAny(contacts);
  }
}

async function written<T>(work: Promise<T>): Promise<T> {
  try {
    return await work;
  } catch (error) {
    throw new CacheException(`Failed to write contacts: ${error}`);
  }
}
