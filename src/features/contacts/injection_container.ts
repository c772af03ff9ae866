import { activeProfileToken } from '#/core/profile/active_profile';
import { profilePathsToken } from '#/core/profile/profile_paths';
import { storageLossesToken } from '#/core/storage/storage_losses';
import { ContactsMessages } from '#/l10n/contacts_messages';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { ContactRepositoryImpl } from './data/contact_repository_impl';
import { ContactsFile } from './data/contacts_file';
import { ContactsLocalDataSource, contactsLocalDataSourceToken } from './data/contacts_local_data_source';
import { AddContact, addContactToken } from './domain/add_contact';
import { contactRepositoryToken } from './domain/contact_repository';
import { ListContacts, listContactsToken } from './domain/list_contacts';
import { RemoveContact, removeContactToken } from './domain/remove_contact';
import { UpdateContact, updateContactToken } from './domain/update_contact';
import { ContactsCubit, contactsCubitToken } from './presentation/contacts_cubit';

export function initContactsDependencies(): void {
  sl.registerLazySingleton(contactsLocalDataSourceToken, () => new ContactsLocalDataSource(openContactsFile));
  sl.registerLazySingleton(
    contactRepositoryToken,
    () => new ContactRepositoryImpl(sl.get(contactsLocalDataSourceToken), sl.get(deviceToken).clock),
  );
  sl.registerLazySingleton(listContactsToken, () => new ListContacts(sl.get(contactRepositoryToken)));
  sl.registerLazySingleton(addContactToken, () => new AddContact(sl.get(contactRepositoryToken)));
  sl.registerLazySingleton(updateContactToken, () => new UpdateContact(sl.get(contactRepositoryToken)));
  sl.registerLazySingleton(removeContactToken, () => new RemoveContact(sl.get(contactRepositoryToken)));
  sl.registerLazySingleton(contactsCubitToken, () => {
    const contacts = new ContactsCubit({
      listContacts: sl.get(listContactsToken),
      addContact: sl.get(addContactToken),
      updateContact: sl.get(updateContactToken),
      removeContact: sl.get(removeContactToken),
    });
    void contacts.load();
    return contacts;
  });
}

function openContactsFile(): ContactsFile {
  const { id } = sl.get(activeProfileToken);
  return new ContactsFile(
    sl.get(deviceToken).files,
    () => sl.get(profilePathsToken).contactsFileFor(id),
    () => sl.get(storageLossesToken).report(ContactsMessages.bookDamaged),
  );
}
