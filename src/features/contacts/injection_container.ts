/*
 * Wires up the contacts feature. The cubit is built when it is first asked for, and its tokens are
 * looked up only then, so registering does no loading yet.
 */
import { addContactToken } from '#/core/contacts/add_contact';
import { initContactServices } from '#/core/contacts/init_contact_services';
import { listContactsToken } from '#/core/contacts/list_contacts';
import { removeContactToken } from '#/core/contacts/remove_contact';
import { updateContactToken } from '#/core/contacts/update_contact';
import { restoredDataToken } from '#/core/storage/restored_data';
import { sl } from '#/toolkit/locator';
import { ContactsCubit, contactsCubitToken } from './presentation/contacts_cubit';

export function initContactsDependencies(): void {
  sl.registerOnce(initContactServices);
  sl.registerLazySingleton(contactsCubitToken, () => {
    const contacts = new ContactsCubit({
      listContacts: sl.get(listContactsToken),
      addContact: sl.get(addContactToken),
      updateContact: sl.get(updateContactToken),
      removeContact: sl.get(removeContactToken),
    });
    // Not awaited: whoever asks first gets the cubit at once and sees the contacts when loading is
    // done.
    void contacts.load();
    // Restored data changes the contacts behind the cubit's back, so it loads again. The listener
    // stays for good, like the singleton it serves.
    sl.get(restoredDataToken).addListener(() => void contacts.load());
    return contacts;
  });
}
