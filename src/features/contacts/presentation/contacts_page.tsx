/*
 * Connects the contacts cubit to `ContactsView` and turns what is tapped there into sheets,
 * removals and payments. The contacts and their loading state come from the cubit, while the
 * selected chain lives in the page and is gone when the page closes. A removal is carried out
 * first and can be undone from the snack bar. A payment leaves its target in a shared holder and
 * then opens the send page.
 */
import { useState } from 'react';
import { CoinType } from '#/core/coins/coin_type';
import type { Contact } from '#/core/contacts/contact';
import { sendTargetFor } from '#/core/contacts/contact_labels';
import { activeWalletStoreToken } from '#/core/registry/active_wallet_store';
import { pendingSendTargetToken } from '#/core/session/pending_send_target';
import { ContactsMessages } from '#/l10n/contacts_messages';
import { KitMessages } from '#/l10n/kit_messages';
import { sl } from '#/toolkit/locator';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useSnackBar } from '#/toolkit/overlays/use_snack_bar';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { showContactEditSheet } from './contact_edit_sheet';
import { contactsCubitToken } from './contacts_cubit';
import { ContactsView } from './contacts_view';

export { initContactsDependencies as register } from '../injection_container';

/** Time to think again about a contact that was removed. */
const undoMs = 10_000;

/** The address book. */
export default function ContactsPage() {
  const router = useRouter();
  const say = useSnackBar();
  const book = sl.get(contactsCubitToken);
  const { contacts, loading, isUnknown } = useBlocState(book, (state) => state);
  // Read once, when the page opens. A later change of wallet moves neither the tab nor the send
  // buttons.
  const [activeCoin] = useState(() => sl.get(activeWalletStoreToken).currentCoin);
  // Without an active wallet the book starts at Zano.
  const [coin, setCoin] = useState(activeCoin ?? CoinType.zano);
  const add = async () => {
    const added = await showContactEditSheet(router, { initialCoin: coin });
    // It may have been added on another chain, and would seem lost.
    setCoin((shown) => added?.coin ?? shown);
  };
  const remove = async (contact: Contact) => {
    // Resolves to a function that restores the contact, or to nothing when the removal failed.
    const bringBack = await book.remove(contact);
    if (!bringBack) {
      say(KitMessages.unexpectedError);
      return;
    }
    const undo = async () => {
      // Null means that the contact is back; anything else is the message to show.
      const failure = await bringBack();
      if (failure !== null) {
        say(failure);
      }
    };
    say(ContactsMessages.removed, {
      durationMs: undoMs,
      action: { label: KitMessages.undo, onPressed: () => void undo() },
    });
  };
  return (
    <ContactsView
      contacts={isUnknown ? null : contacts}
      onRetry={isUnknown && !loading ? () => void book.load() : undefined}
      activeCoin={activeCoin}
      coin={coin}
      onSelect={setCoin}
      onBack={() => router.maybePop()}
      onAdd={() => void add()}
      onEdit={(existing) => void showContactEditSheet(router, { existing })}
      onDelete={(contact) => void remove(contact)}
      onSend={(contact) => {
        // Set before the push, so that the target is there when the send page looks for it.
        sl.get(pendingSendTargetToken).set(sendTargetFor(contact), contact.coin);
        void router.push('/send');
      }}
    />
  );
}
