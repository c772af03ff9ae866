/*
 * Lets the user choose who is paid, and ends in onPick with an address whichever way is taken. One
 * text field serves twice: what is typed filters the wallets and contacts, and can also be
 * submitted as the address itself. Wallets and contacts without an alias are picked at once, while
 * a contact with an alias is looked up first. Until that answer comes the contact rows can't be
 * tapped, and a failed lookup shows a message under the field.
 */
import { useState } from 'react';
import type { AliasService } from '#/core/aliases/alias_service';
import type { Contact } from '#/core/contacts/contact';
import type { WalletRecord } from '#/core/registry/wallet_record';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { ArrowRightIcon, PasteIcon } from '#/design_system/icons/icons';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import { useIsShown } from '#/toolkit/use_is_shown';
import { SwapFieldIconButton } from '../recipients/swap_field_icon_button';
import { SwapTextField } from '../recipients/swap_text_field';
import { ContactPickerRow } from './contact_picker_row';
import { EntryList } from './entry_list';
import styles from './entry_list.module.css';
import { paidEntries } from './wallet_picker_entries';
import { WalletPickerRow } from './wallet_picker_row';

interface PaidWalletPickerProps {
  /** Those that can be paid. */
  readonly wallets: readonly WalletRecord[];
  readonly contacts: readonly Contact[];
  /**
   * Null when aliases can't be looked up: contacts that have one then end in the error message.
   */
  readonly aliases: Pick<AliasService, 'resolveAlias'> | null;
  readonly readClipboard: () => Promise<string | null>;
  /**
   * Typed text arrives trimmed but otherwise as it was entered, so it need not be an address.
   */
  readonly onPick: (address: string) => void;
}

/** Who is paid: a wallet, a contact, or whatever is typed. */
export function PaidWalletPicker({
  wallets,
  contacts,
  aliases,
  readClipboard,
  onPick,
}: PaidWalletPickerProps) {
  // Asked after each wait, because the picker may be gone by then.
  const isShown = useIsShown();
  const [query, setQuery] = useState('');
  // The contact whose alias is being looked up. While it is set, no contact row reacts to taps.
  const [resolvingId, setResolvingId] = useState<string | null>(null);
  const [hasFailed, setHasFailed] = useState(false);
  const entries = paidEntries({ wallets, contacts, query });
  const typed = query.trim();
  // A new text also takes away the message about the last contact, which no longer fits.
  const search = (text: string) => {
    setQuery(text);
    setHasFailed(false);
  };
  const submit = () => {
    // The button is off for an empty field, but the keyboard's "done" still gets here.
    if (typed !== '') {
      onPick(typed);
    }
  };
  // Only fills the field, so the user sees the text before submitting it. An empty clipboard, or
  // one with nothing but spaces, leaves the field as it is.
  const paste = async () => {
    const text = (await readClipboard())?.trim();
    if (text && isShown()) {
      search(text);
    }
  };
  const pickContact = async ({ address, alias, id }: Contact) => {
    // Without an alias there is nothing to look up, and the saved address is used.
    if (alias === '') {
      onPick(address);
      return;
    }
    setResolvingId(id);
    setHasFailed(false);
    // Its owner may have moved: the address that was saved with it doesn't count.
    const resolved = aliases && (await resolve(aliases, alias));
    // Someone who has closed the picker meanwhile must not have a receiver chosen for them by a
    // late answer.
    if (!isShown()) {
      return;
    }
    if (resolved) {
      onPick(resolved);
    } else {
      // Frees the rows again, so that the same contact or another can be tried.
      setResolvingId(null);
      setHasFailed(true);
    }
  };
  // "No matches" needs a typed text and something to search: where there are neither wallets nor
  // contacts, the list merely stays empty.
  return (
    <>
      <div className={styles.entry}>
        <SwapTextField
          value={query}
          hint={SwapFormMessages.searchOrEnter}
          enterKeyHint="done"
          viewKey="swap_receiver_manual_field"
          onChanged={search}
          onSubmitted={submit}
          trailing={
            <>
              <SwapFieldIconButton
                label={SwapFormMessages.pasteAddress}
                icon={PasteIcon}
                onPressed={() => void paste()}
              />
              <SwapFieldIconButton
                label={SwapFormMessages.selectReceiver}
                icon={ArrowRightIcon}
                isAccented
                viewKey="swap_receiver_manual_submit"
                onPressed={typed === '' ? undefined : submit}
              />
            </>
          }
        />
        {hasFailed && (
          <p className={styles.error} role="alert" data-key="swap_receiver_error">
            {SwapFormMessages.aliasUnresolved}
          </p>
        )}
      </div>
      {entries.length === 0 && typed !== '' && wallets.length + contacts.length > 0 ? (
        <p className={styles.empty} data-key="swap_receiver_no_matches">
          {SwapFormMessages.noMatches}
        </p>
      ) : (
        <EntryList
          entries={entries}
          buildRow={(entry) => {
            if (entry.kind === 'contact') {
              const { contact } = entry;
              return (
                <ContactPickerRow
                  contact={contact}
                  isResolving={contact.id === resolvingId}
                  onTap={resolvingId === null ? () => void pickContact(contact) : undefined}
                />
              );
            }
            // A wallet without a payout address gets no row, as there would be nothing to hand to
            // onPick.
            const address = entry.kind === 'wallet' ? entry.wallet.providerPayoutAddress : null;
            return (
              entry.kind === 'wallet' &&
              address && (
                <WalletPickerRow
                  wallet={entry.wallet}
                  address={address}
                  isChosen={false}
                  onTap={() => onPick(address)}
                />
              )
            );
          }}
        />
      )}
    </>
  );
}

/** Null: there is no such alias, or nobody could say so. */
async function resolve(aliases: Pick<AliasService, 'resolveAlias'>, alias: string): Promise<string | null> {
  try {
    // An empty address counts as no answer, or it would be picked as if it were one.
    return (await aliases.resolveAlias(alias)).address || null;
  } catch (error) {
    // The alias is left out of the log, which gets only the error's type.
    AppLogger.w(`Swap: an alias could not be resolved: ${errorType(error)}`);
    // The error must end here: pickContact isn't awaited by its row, and a throw would leave the
    // contact marked as resolving.
    return null;
  }
}
