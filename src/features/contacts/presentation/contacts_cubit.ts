import type { CoinType } from '#/core/coins/coin_type';
import type { AddContact } from '#/core/contacts/add_contact';
import type { Contact } from '#/core/contacts/contact';
import { ContactIndex } from '#/core/contacts/contact_index';
import { contactTitle, truncateAddr } from '#/core/contacts/contact_labels';
import { AddContactParams, UpdateContactParams } from '#/core/contacts/contact_params';
import type { ListContacts } from '#/core/contacts/list_contacts';
import type { ContactDraft } from '#/core/contacts/normalize_contact_draft';
import type { RemoveContact } from '#/core/contacts/remove_contact';
import type { UpdateContact } from '#/core/contacts/update_contact';
import { WordedFailure } from '#/core/error/failures';
import type { Result } from '#/core/error/result';
import type { ProfileBound } from '#/core/profile_bound/profile_bound';
import { boundServiceToken } from '#/core/profile_bound/profile_manifest';
import { ContactsMessages } from '#/l10n/contacts_messages';
import { Cubit } from '#/toolkit/bloc';
import { fail, type Result as ResultOf } from '#/toolkit/result';
import { ContactsState } from './contacts_state';

interface ContactsUseCases {
  readonly listContacts: Pick<ListContacts, 'call'>;
  readonly addContact: Pick<AddContact, 'call'>;
  readonly updateContact: Pick<UpdateContact, 'call'>;
  readonly removeContact: Pick<RemoveContact, 'call'>;
}

/** The saved contact, or what to tell the user. */
export type SavedContact = ResultOf<Contact, string>;

/**
 * The address book that all screens share. They draw its `state.contacts`, and ask it who is behind an address:
 *
 *     useBlocState(contacts, ({ contacts }) => contacts); // draws again when somebody got another name
 *     contacts.labelFor(recipient.address, recipient.alias);
 */
export class ContactsCubit extends Cubit<ContactsState> implements ProfileBound {
  readonly #useCases: ContactsUseCases;
  #latestLoad = 0;
  /** Another number for each profile. */
  #profile = 0;
  #index = new ContactIndex([]);

  constructor(useCases: ContactsUseCases) {
    super(ContactsState.initial);
    this.#useCases = useCases;
  }

  async load(): Promise<void> {
    this.#latestLoad += 1;
    const load = this.#latestLoad;
    this.emit(this.state.copyWith({ loading: true }));
    const result = await this.#useCases.listContacts.call();
    // A later load may be that of another profile.
    if (load !== this.#latestLoad) {
      return;
    }
    this.emit(
      result.ok
        ? ContactsState.initial.copyWith({ contacts: result.value })
        : this.state.copyWith({ loading: false, error: result.failure.words }),
    );
  }

  async add(draft: ContactDraft): Promise<SavedContact> {
    return this.#saved(await this.#useCases.addContact.call(new AddContactParams(draft)));
  }

  async update(id: string, draft: ContactDraft): Promise<SavedContact> {
    return this.#saved(await this.#useCases.updateContact.call(new UpdateContactParams({ ...draft, id })));
  }

  /**
   * Answers what brings it back, as long as no other profile is open: that gives what to tell the user if it can't. Null: the
   * contact is still there.
   */
  async remove({ id, name, address, alias, coin }: Contact): Promise<(() => Promise<string | null>) | null> {
    const profile = this.#profile;
    const removed = await this.#useCases.removeContact.call(id);
    await this.load();
    const bringBack = async () => {
      const added = profile === this.#profile && (await this.add({ name, address, alias, coin }));
      return added && !added.ok ? added.failure : null;
    };
    return removed.ok ? bringBack : null;
  }

  async resetForProfile(): Promise<void> {
    this.#profile += 1;
    if (!this.isClosed) {
      this.emit(ContactsState.initial);
      await this.load();
    }
  }

  forCoin(coin: CoinType): readonly Contact[] {
    return this.state.contacts.filter((contact) => contact.coin === coin);
  }

  /** Without a coin: on any chain. */
  findByAddress(address: string, coin?: CoinType): Contact | null {
    return this.#indexed.byAddress(address, coin);
  }

  findByAlias(alias: string): Contact | null {
    return this.#indexed.byAlias(alias);
  }

  /** How a recipient or sender is called in lists. Either text may be empty. */
  labelFor(address: string, alias: string): string {
    const handle = alias.replace(/^@/, '');
    const contact = this.findByAddress(address) ?? this.findByAlias(handle);
    if (contact) {
      return contact.name && contact.alias ? `${contact.name} @${contact.alias}` : contactTitle(contact);
    }
    return handle ? `@${handle}` : truncateAddr(address) || ContactsMessages.unknown;
  }

  async #saved(result: Result<Contact>): Promise<SavedContact> {
    if (!result.ok) {
      const { failure } = result;
      return fail(failure instanceof WordedFailure ? failure.words : ContactsMessages.notSaved);
    }
    await this.load();
    return result;
  }

  get #indexed(): ContactIndex {
    const { contacts } = this.state;
    if (this.#index.contacts !== contacts) {
      this.#index = new ContactIndex(contacts);
    }
    return this.#index;
  }
}

export const contactsCubitToken = boundServiceToken<ContactsCubit>('ContactsCubit');
