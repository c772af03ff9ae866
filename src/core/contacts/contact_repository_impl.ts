/*
 * Reads the stored address book as `Contact` objects and applies additions, changes and removals
 * to it. Each change is a synchronous edit given to `writeAll`: it gets the stored list and
 * answers the new list with the result, so the search for a duplicate and the write are based on
 * the same state. The list itself stays raw JSON, and records are parsed just for comparing and
 * showing. Errors leave through `guarded` as part of a `Result`.
 */
import { ContactsMessages } from '#/l10n/contacts_messages';
import { ValidationException } from '../error/exceptions';
import { failureOf } from '../error/failure_of';
import { CacheFailure } from '../error/failures';
import { attempt, type Result } from '../error/result';
import { AppLogger } from '../utils/logger';
import { compareContacts } from './compare_contacts';
import { Contact } from './contact';
import type { AddContactParams, UpdateContactParams } from './contact_params';
import type { ContactRepository } from './contact_repository';
import type { ContactsLocalDataSource } from './contacts_local_data_source';
import { generateContactId } from './generate_contact_id';
import { normalizeContactDraft } from './normalize_contact_draft';

export class ContactRepositoryImpl implements ContactRepository {
  readonly #source: ContactsLocalDataSource;
  readonly #clock: { now(): number };

  constructor(source: ContactsLocalDataSource, clock: { now(): number }) {
    this.#source = source;
    this.#clock = clock;
  }

  list(): Promise<Result<readonly Contact[]>> {
    // `map` has already made a new array, so sorting in place leaves the order of the stored list
    // alone.
    return guarded('Failed to list contacts', async () =>
      (await this.#source.readAll())
        .map(readContact)
        .filter((contact) => contact !== null)
        .sort(compareContacts),
    );
  }

  add(params: AddContactParams): Promise<Result<Contact>> {
    return guarded('Failed to add contact', async () => {
      // Done before `writeAll`, so a draft that is refused never waits for the file.
      const draft = normalizeContactDraft(params);
      return this.#source.writeAll((stored) => {
        const now = this.#clock.now();
        const contact = new Contact({ ...draft, id: generateContactId(), createdAt: now, updatedAt: now });
        refuseTwin(contact, stored.map(readContact), ContactsMessages.alreadySaved);
        return { contacts: [...stored, contact.toJSON()], result: contact };
      });
    });
  }

  update({ id, ...input }: UpdateContactParams): Promise<Result<Contact>> {
    return guarded('Failed to update contact', () =>
      this.#source.writeAll((stored) => {
        // The nulls must stay in: `index` is used on `stored` too. With an unreadable record at 0
        // and the wanted one at 1, dropping the null would give 0, and `with` would overwrite the
        // unreadable one.
        const contacts = stored.map(readContact);
        const index = contacts.findIndex((contact) => contact?.id === id);
        const contact = contacts[index];
        // Also the way out for an unknown id: `findIndex` gives -1, and `contacts[-1]` is
        // undefined.
        if (!contact) {
          throw new ValidationException(ContactsMessages.notFound, 'contact');
        }
        const changed = contact.copyWith({
          ...normalizeContactDraft(input),
          updatedAt: this.#clock.now(),
        });
        refuseTwin(changed, contacts, ContactsMessages.addressTaken);
        return { contacts: stored.with(index, changed.toJSON()), result: changed };
      }),
    );
  }

  remove(id: string): Promise<Result<boolean>> {
    return guarded('Failed to remove contact', () =>
      this.#source.writeAll((stored) => {
        // An unreadable record yields undefined here, which differs from the id, so it is kept.
        const kept = stored.filter((json) => readContact(json)?.id !== id);
        const isRemoved = kept.length < stored.length;
        // `filter` makes a new array even when nothing is dropped. `ContactsFile.change` compares
        // by identity, so handing back `stored` itself is what spares the write.
        return { contacts: isRemoved ? kept : stored, result: isRemoved };
      }),
    );
  }
}

/** Null for what this version can't read: that stays in the file as it is, and must not keep the others from use. */
function readContact(json: unknown): Contact | null {
  try {
    return Contact.fromJson(json);
  } catch (error) {
    AppLogger.w(`Contacts: one in the file can't be read: ${error}`);
    return null;
  }
}

/**
 * Two contacts clash when coin and `dedupeKey` agree but the ids differ. Without the id check, an
 * update that keeps the address would clash with its own stored record.
 */
function refuseTwin(contact: Contact, others: ReadonlyArray<Contact | null>, message: string): void {
  const { id, coin, dedupeKey } = contact;
  if (others.some((other) => other?.coin === coin && other.id !== id && other.dedupeKey === dedupeKey)) {
    throw new ValidationException(message, 'contact');
  }
}

function guarded<T>(operation: string, work: () => Promise<T>): Promise<Result<T>> {
  return attempt(work, (error) => failureOf(error, CacheFailure, operation));
}
