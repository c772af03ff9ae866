/*
 * Shows the contacts of one coin in a sheet and resolves with the one that was tapped. The sheet
 * can also close with the word "add", upon which the edit sheet follows and its result becomes the
 * answer.
 */
import type { CoinType } from '#/core/coins/coin_type';
import type { Contact } from '#/core/contacts/contact';
import { ContactsMessages } from '#/l10n/contacts_messages';
import { sl } from '#/toolkit/locator';
import type { Router } from '#/toolkit/navigation/router';
import { useRoute } from '#/toolkit/navigation/use_route';
import { showSheet } from '#/toolkit/overlays/show_sheet';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { showContactEditSheet } from './contact_edit_sheet';
import { ContactPickerView } from './contact_picker_view';
import { contactsCubitToken } from './contacts_cubit';

/** Lets the user choose a contact of the coin, or add the first one. Resolves with null when there is none. */
export async function showContactPickerSheet(router: Router, coin: CoinType): Promise<Contact | null> {
  const picked = await showSheet<Contact | 'add'>(router, () => <ContactPickerSheet coin={coin} />, {
    label: ContactsMessages.title,
    dragHandle: true,
    maxHeight: 0.72,
  });
  if (picked !== 'add') {
    return picked;
  }
  const added = await showContactEditSheet(router, { initialCoin: coin });
  // The chain can still be changed while adding. A contact saved for another coin stays in the
  // book, but is no answer for this one.
  return added?.coin === coin ? added : null;
}

function ContactPickerSheet({ coin }: { coin: CoinType }) {
  const route = useRoute<Contact | 'add'>();
  const book = sl.get(contactsCubitToken);
  // Listens to the whole state, so `forCoin`, which reads the contacts from the cubit, is asked
  // again after each change.
  const { loading, isUnknown } = useBlocState(book, (state) => state);
  return (
    <ContactPickerView
      coin={coin}
      contacts={isUnknown ? null : book.forCoin(coin)}
      onRetry={isUnknown && !loading ? () => void book.load() : undefined}
      onPick={(contact) => route.close(contact)}
      onAdd={() => route.close('add')}
    />
  );
}
