/*
 * Lays out samples of the edit and picker sheets for one coin, so their looks can be compared
 * without a cubit or a saved book. The samples are built from fixed props, and their callbacks do
 * nothing.
 */
import { chainCapabilities } from '#/config/chain_capabilities';
import { truncateAddr } from '#/core/contacts/contact_labels';
import { sampleAddresses, sampleContact } from '#/core/contacts/testing/sample_contacts';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { SheetSamples } from '#/design_system/gallery/sheet_samples';
import { ContactsMessages } from '#/l10n/contacts_messages';
import { ContactEditView } from './contact_edit_view';
import { ContactPickerView } from './contact_picker_view';

const press = () => {};

export default function ContactSheets({ coin }: GalleryPageProps) {
  const address = sampleAddresses[coin.name];
  // An empty new contact. Samples spread this first and then override what differs, so a new
  // required prop of the view needs a value here.
  const edit = {
    title: ContactsMessages.addContact,
    coin,
    name: '',
    address: '',
    status: '',
    error: null,
    isSaving: false,
    onCoinChanged: press,
    onNameChanged: press,
    onAddressChanged: press,
    onCancel: press,
    onSave: press,
  };
  const refusal = chainCapabilities[coin.name].aliases
    ? ContactsMessages.stillResolving
    : ContactsMessages.invalidAddress(coin.displayName);
  // Each key names its sample. In the picker the second contact has no name, which shows the title
  // that stands in for one; the name doubles as the id, so the names must differ.
  const sheets = {
    new: <ContactEditView {...edit} />,
    known: (
      <ContactEditView
        {...edit}
        title={ContactsMessages.editContact}
        name="Somebody whose name is much longer than any phone is wide"
        address={address}
        status={`✓ ${truncateAddr(address)}`}
        onCoinChanged={undefined}
      />
    ),
    refused: <ContactEditView {...edit} name="Alice" address="@alice" error={refusal} />,
    saving: <ContactEditView {...edit} name="Alice" address={address} isSaving />,
    'to choose from': (
      <ContactPickerView
        coin={coin}
        contacts={['Alice', ''].map((name) => sampleContact(coin, { id: name, name }))}
        onPick={press}
        onAdd={press}
      />
    ),
    'nobody to choose': <ContactPickerView coin={coin} contacts={[]} onPick={press} onAdd={press} />,
  };
  return <SheetSamples sheets={sheets} />;
}
