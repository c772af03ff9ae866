import { useState } from 'react';
import { CoinType } from '#/core/coins/coin_type';
import { sendTargetFor } from '#/core/contacts/contact_labels';
import { activeWalletStoreToken } from '#/core/registry/active_wallet_store';
import { pendingSendTargetToken } from '#/core/session/pending_send_target';
import { sl } from '#/toolkit/locator';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { showContactEditSheet } from './contact_edit_sheet';
import { contactsCubitToken } from './contacts_cubit';
import { ContactsView } from './contacts_view';

export { initContactsDependencies as register } from '../injection_container';

/** The address book. */
export default function ContactsPage() {
  const router = useRouter();
  const book = sl.get(contactsCubitToken);
  const { contacts, loading, isUnknown } = useBlocState(book, (state) => state);
  const [activeCoin] = useState(() => sl.get(activeWalletStoreToken).currentCoin);
  const [coin, setCoin] = useState(activeCoin ?? CoinType.zano);
  const add = async () => {
    const added = await showContactEditSheet(router, { initialCoin: coin });
    // It may have been added on another chain, and would seem lost.
    setCoin((shown) => added?.coin ?? shown);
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
      onDelete={({ id }) => void book.remove(id)}
      onSend={(contact) => {
        sl.get(pendingSendTargetToken).set(sendTargetFor(contact), contact.coin);
        void router.push('/send');
      }}
    />
  );
}
