/*
 * Registers the address book's services with the locator, in layers: the use cases get the
 * repository, the repository gets the local data source, and that one opens a file for the active
 * profile. The factories are lazy and look up what they need when they run, so the order of
 * registration doesn't matter here.
 */
import { ContactsMessages } from '#/l10n/contacts_messages';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { activeProfileToken } from '../profile/active_profile';
import { profilePathsToken } from '../profile/profile_paths';
import { profilePreferencesToken } from '../profile/profile_preferences';
import { storageLossesToken } from '../storage/storage_losses';
import { AddContact, addContactToken } from './add_contact';
import { contactRepositoryToken } from './contact_repository';
import { ContactRepositoryImpl } from './contact_repository_impl';
import { ContactsFile } from './contacts_file';
import { ContactsLocalDataSource, contactsLocalDataSourceToken } from './contacts_local_data_source';
import { ListContacts, listContactsToken } from './list_contacts';
import { RemoveContact, removeContactToken } from './remove_contact';
import { UpdateContact, updateContactToken } from './update_contact';

export function initContactServices(): void {
  // Takes the function, not a file: `resetForProfile` calls it again for the next profile, while
  // the repository keeps the same data source.
  sl.registerLazySingleton(contactsLocalDataSourceToken, () => new ContactsLocalDataSource(openContactsFile));
  sl.registerLazySingleton(
    contactRepositoryToken,
    () => new ContactRepositoryImpl(sl.get(contactsLocalDataSourceToken), sl.get(deviceToken).clock),
  );
  sl.registerLazySingleton(listContactsToken, () => new ListContacts(sl.get(contactRepositoryToken)));
  sl.registerLazySingleton(addContactToken, () => new AddContact(sl.get(contactRepositoryToken)));
  sl.registerLazySingleton(updateContactToken, () => new UpdateContact(sl.get(contactRepositoryToken)));
  sl.registerLazySingleton(removeContactToken, () => new RemoveContact(sl.get(contactRepositoryToken)));
}

function openContactsFile(): ContactsFile {
  // Read once for each file. Path, preferences and reports of a loss all use this id, so work
  // still under way stays with its profile after a switch.
  const { id } = sl.get(activeProfileToken);
  const preferences = sl.get(profilePreferencesToken).view(id);
  return new ContactsFile(
    sl.get(deviceToken).files,
    () => sl.get(profilePathsToken).contactsFileFor(id),
    preferences,
    (loss) => sl.get(storageLossesToken).report(ContactsMessages.bookLost[loss], id),
  );
}
