/*
 * Opens the sheet that adds or changes a contact, and saves what stands in it. The typed name and
 * address live in React state, while the cubit follows the address field and supplies the status,
 * the looked-up half of the pair and a suggested name, which a listener copies into the name
 * field. Saving joins both sources into a draft for the shared contacts cubit. Success closes the
 * route with the saved contact; a refusal keeps the sheet open and shows the reason.
 */
import { useState } from 'react';
import { chainCapabilities } from '#/config/chain_capabilities';
import { normalizeAlias } from '#/core/address/alias_format';
import { aliasServiceToken } from '#/core/aliases/alias_service';
import { CoinType } from '#/core/coins/coin_type';
import type { Contact } from '#/core/contacts/contact';
import type { ContactDraft } from '#/core/contacts/normalize_contact_draft';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { KeepsText } from '#/design_system/controls/keeps_text';
import { speak } from '#/design_system/views/speak';
import { ContactsMessages } from '#/l10n/contacts_messages';
import { sl } from '#/toolkit/locator';
import type { Router } from '#/toolkit/navigation/router';
import { useRoute } from '#/toolkit/navigation/use_route';
import { showSheet } from '#/toolkit/overlays/show_sheet';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocListener } from '#/toolkit/use_bloc_listener';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { ContactEditCubit } from './contact_edit_cubit';
import type { ContactEditState } from './contact_edit_state';
import { ContactEditView } from './contact_edit_view';
import { contactsCubitToken } from './contacts_cubit';

interface ContactEditOptions {
  /** Whom to change. Left out: somebody new. */
  readonly existing?: Contact;
  /**
   * This and the name below are ignored when `existing` is given.
   */
  readonly initialAddress?: string;
  readonly initialName?: string;
  /** Left out: that of the open wallet. */
  readonly initialCoin?: CoinType;
}

/** Resolves with the contact when it was saved, else with null. */
export function showContactEditSheet(
  router: Router,
  options: ContactEditOptions = {},
): Promise<Contact | null> {
  const label = options.existing ? ContactsMessages.editContact : ContactsMessages.addContact;
  return showSheet<Contact>(router, () => <ContactEditSheet title={label} {...options} />, {
    label,
    dragHandle: true,
  });
}

function ContactEditSheet({
  title,
  existing,
  initialAddress = '',
  initialName = '',
  initialCoin,
}: ContactEditOptions & { title: string }) {
  const route = useRoute<Contact>();
  // The function runs for the first render alone, so a later change of the open wallet leaves the
  // chosen coin as it is.
  const [coin, setCoin] = useState(
    () => existing?.coin ?? initialCoin ?? sl.get(walletSessionManagerToken).wallet?.coin ?? CoinType.zano,
  );
  const [name, setName] = useState(existing?.name ?? initialName);
  // Worked out from the options again on each render, and so a fixed point to compare the field
  // with in `isChanged`.
  const firstAddress = existing ? inputOf(existing) : initialAddress;
  const [address, setAddress] = useState(firstAddress);
  const [error, setError] = useState<string | null>(null);
  const [isSaving, setIsSaving] = useState(false);
  const edit = useBloc(
    () => new ContactEditCubit(sl.get(aliasServiceToken)),
    (edit) => {
      if (existing?.address) {
        // The address is known already, so the chain isn't asked.
        edit.seedFrom(existing);
      } else if (address !== '') {
        // Also the alias of a contact that came without an address, as some do with a file.
        edit.onInputChanged(address, coin, name.trim() === '');
      }
    },
  );
  const status = useBlocState(edit, (state) => state.status);
  // A name that came with the address before is not that of whoever is in the field now.
  const mayRename = (suggested: string | null) => name.trim() === '' || name === suggested;
  // Say the name is empty and "ann1" is suggested: the field becomes "ann1". The next keystroke
  // emits a state without a suggestion, and as the name still equals the previous "ann1", it is
  // emptied again. Had the user typed "Ann" meanwhile, it would stay.
  useBlocListener(edit, ({ suggestedName }, previous) => {
    if (suggestedName !== previous.suggestedName && mayRename(previous.suggestedName)) {
      setName(suggestedName ?? '');
    }
    // The wait that it speaks of is over.
    if (error === ContactsMessages.stillResolving) {
      setError(null);
    }
  });

  const save = async () => {
    // Enter in a field still calls this while the buttons are disabled, so a second save has to be
    // stopped here.
    if (isSaving) {
      return;
    }
    // A contact that came with nothing but its alias loses nothing while nobody knows the address.
    const isAsBefore = existing?.address === '' && address === inputOf(existing);
    if (chainCapabilities[coin.name].aliases && edit.saveBlockReason !== null && !isAsBefore) {
      setError(edit.saveBlockReason);
      return;
    }
    setIsSaving(true);
    setError(null);
    // A name of nothing but spaces gives way to the suggested one: "  " with the suggestion "ann1"
    // is saved as "ann1".
    const draft = {
      ...targetOf(edit.state, coin),
      name: name.trim() || edit.state.suggestedName || '',
      coin,
    };
    const contacts = sl.get(contactsCubitToken);
    const saved = await (existing ? contacts.update(existing.id, draft) : contacts.add(draft));
    if (saved.ok) {
      route.close(saved.value);
      speak(ContactsMessages.saved); // Others see it in the list.
    } else {
      // Unlocks the buttons for another try; the typed text is still there. After a success the
      // sheet closes, so nothing needs unlocking.
      setIsSaving(false);
      setError(saved.failure);
    }
  };
  // A name that the lookup filled in counts as a change too.
  const isChanged = name !== (existing?.name ?? initialName) || address !== firstAddress;
  return (
    <KeepsText isFilled={isChanged}>
      <ContactEditView
        title={title}
        coin={coin}
        name={name}
        address={address}
        status={status}
        error={error}
        isSaving={isSaving}
        onCoinChanged={
          existing
            ? undefined
            : (chosen) => {
                // A tap on the chip that is already selected must not clear the error or start the
                // lookup again.
                if (chosen !== coin) {
                  setCoin(chosen);
                  setError(null);
                  // Takes `chosen`, since `coin` keeps its old value until the next render.
                  edit.onInputChanged(address, chosen, mayRename(edit.state.suggestedName));
                }
              }
        }
        onNameChanged={setName}
        onAddressChanged={(text) => {
          setAddress(text);
          setError(null);
          // A name that is still the suggested one counts as empty, so the next alias may replace
          // it. The suggestion has to be read before this call, which resets it.
          edit.onInputChanged(text, coin, mayRename(edit.state.suggestedName));
        }}
        onCancel={() => route.close()}
        onSave={() => void save()}
      />
    </KeepsText>
  );
}

/**
 * The alias goes before the address, so a contact that has both opens with "@" and its alias in
 * the field.
 */
function inputOf({ alias, address }: Contact): string {
  return alias ? `@${alias}` : address;
}

/** What the field stands for. */
function targetOf(state: ContactEditState, coin: CoinType): Pick<ContactDraft, 'address' | 'alias'> {
  const { input, resolvedAddress, resolvedAlias } = state;
  // Without aliases an "@" has no meaning: the input goes into the draft as the address, whatever
  // it is.
  if (!chainCapabilities[coin.name].aliases) {
    return { address: input, alias: '' };
  }
  return input.startsWith('@')
    ? { address: resolvedAddress ?? '', alias: normalizeAlias(input) }
    : { address: input, alias: resolvedAlias ?? '' };
}
