/*
 * Shows `ContactsView` for the gallery's coin in four conditions: with contacts, with contacts of
 * another coin only, empty, and unreadable. The callbacks do nothing, so no tap changes a sample.
 */
import { chainCapabilities } from '#/config/chain_capabilities';
import { CoinType } from '#/core/coins/coin_type';
import type { Contact } from '#/core/contacts/contact';
import { sampleContact } from '#/core/contacts/testing/sample_contacts';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { ContactsView } from './contacts_view';

const press = () => {};
/**
 * Each stretches the row differently: an alias, right-to-left script, a text too wide for the
 * screen, a plain name, and no name.
 */
const people: Partial<Contact>[] = [
  { name: 'Alice', alias: 'alice1' },
  { name: 'بيت المال' },
  { name: 'Somebody whose name is much longer than any phone is wide', alias: 'somebodywithalongeralias1' },
  { name: 'Rent' },
  { name: '' },
];

export default function AddressBook({ coin }: GalleryPageProps) {
  // Has to differ from the coin shown, or its tab would not be empty.
  const other = coin === CoinType.bitcoin ? CoinType.monero : CoinType.bitcoin;
  // Spread last below, so it blanks the alias on chains that have none.
  const noAlias = chainCapabilities[coin.name].aliases ? {} : { alias: '' };
  const books = {
    full: people.map((person, index) => sampleContact(coin, { id: `${index}`, ...person, ...noAlias })),
    'of another coin': [sampleContact(other)],
    empty: [],
    unreadable: null,
  };
  return Object.entries(books).map(([title, contacts]) => (
    <div key={title} style={{ height: '100%' }}>
      <ContactsView
        contacts={contacts}
        activeCoin={coin}
        coin={coin}
        onRetry={contacts ? undefined : press}
        onSelect={press}
        onBack={press}
        onAdd={press}
        onEdit={press}
        onDelete={press}
        onSend={press}
      />
    </div>
  ));
}
