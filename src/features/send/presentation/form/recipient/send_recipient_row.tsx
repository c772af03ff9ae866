/*
 * Shows whom a payment is for in one of two shapes: a text field while the recipient is being
 * typed, otherwise a button that starts the typing. Text, alias and contact are read from the send
 * state and the contact list at each render, and whatever the user does goes out through the
 * actions, so the row keeps no recipient of its own. What it does keep is a count of how often the
 * field was opened, which serves as the key of the buttons beside it.
 */
import { useState } from 'react';
import { chainCapabilities } from '#/config/chain_capabilities';
import type { Contact } from '#/core/contacts/contact';
import { CloseIcon, ContactsIcon, PasteIcon, ScannerIcon } from '#/design_system/icons/icons';
import { SendMessages } from '#/l10n/send_messages';
import type { SendState } from '../../send_state';
import { contactBehind } from './matching_contacts';
import type { RecipientActions } from './recipient_actions';
import { RecipientButtons } from './recipient_buttons';
import { RecipientDisplay } from './recipient_display';
import { RecipientField } from './recipient_field';
import { RecipientStatus } from './recipient_status';
import styles from './send_recipient_row.module.css';

interface SendRecipientRowProps {
  readonly state: SendState;
  /** Those of the wallet's coin. */
  readonly contacts: readonly Contact[];
  readonly isTyping: boolean;
  readonly actions: RecipientActions;
}

/** "To": whom the payment is for, and every way to say so. */
export function SendRecipientRow({ state, contacts, isTyping, actions }: SendRecipientRowProps) {
  const { aliasStatus, coin, destination, resolvedAliasAddress } = state;
  // "Paste" lies elsewhere beside the field, and would jump there. Who comes to it from the field by a key keeps the same one.
  const [field, setField] = useState({ isOpen: isTyping, opened: 0 });
  // State is set while rendering, so React renders again before the children see the old value,
  // and the condition is false the second time. Opening adds 1 and leaving adds 0: the count goes
  // from 0 to 1 when typing starts and stays 1 when it ends, so the buttons are made anew on
  // opening but not on leaving.
  if (field.isOpen !== isTyping) {
    setField({ isOpen: isTyping, opened: field.opened + Number(isTyping) });
  }
  const isBusy = state.status === 'validating';
  // The trimmed text is for showing and for finding the contact. The field gets the untrimmed one,
  // or a space would vanish as it is typed.
  const recipient = destination.trim();
  const hint = chainCapabilities[coin.name].aliases
    ? SendMessages.addressOrAliasHint
    : SendMessages.addressHint;

  const clear = { label: SendMessages.clearRecipient, icon: CloseIcon, act: actions.clear };
  const paste = { label: SendMessages.paste, icon: PasteIcon, act: actions.paste };
  const others = [
    { label: SendMessages.addressBook, icon: ContactsIcon, act: actions.openAddressBook },
    { label: SendMessages.scan, icon: ScannerIcon, act: actions.scan },
  ];
  // A single space counts as text while typing, so it can be cleared. Once the field is left, the
  // same space counts as empty and the hint comes back.
  const isEmpty = (isTyping ? destination : recipient) === '';
  // Empty while typing offers paste alone, empty otherwise offers paste, address book and scan,
  // and a filled row offers only to clear.
  const offered = isEmpty ? [paste, ...(isTyping ? [] : others)] : [clear];
  return (
    <div className={styles.recipient}>
      <div className={styles.row} data-typing={isTyping}>
        {isTyping ? (
          <RecipientField
            text={destination}
            hint={hint}
            onTyped={actions.type}
            onLinkPasted={actions.enter}
            onDone={actions.stopTyping}
          />
        ) : (
          <button
            type="button"
            className={styles.content}
            disabled={isBusy}
            data-key="send_recipient_row"
            onClick={actions.startTyping}
          >
            <strong className={styles.to}>{SendMessages.to}</strong>
            {isEmpty ? (
              <span className={styles.hint}>{hint}</span>
            ) : (
              <RecipientDisplay
                recipient={recipient}
                aliasAddress={aliasStatus === 'resolved' ? resolvedAliasAddress : null}
                contact={contactBehind(contacts, recipient)}
              />
            )}
          </button>
        )}
        <RecipientButtons key={field.opened} buttons={offered} isBusy={isBusy} />
      </div>
      <RecipientStatus state={state} />
    </div>
  );
}
