import type { FocusEvent, KeyboardEvent } from 'react';
import type { Contact } from '#/core/contacts/contact';
import { ContactList } from '#/features/contacts/presentation/contact_list';
import { moveFocus } from '#/toolkit/overlays/move_focus';
import { matchingContacts } from './matching_contacts';
import styles from './send_contact_suggestions.module.css';
import { SendRecipientAvatar } from './send_recipient_avatar';

interface SendContactSuggestionsProps {
  /** Those of the wallet's coin. */
  readonly contacts: readonly Contact[];
  /** What is typed of the recipient so far. */
  readonly query: string;
  readonly onPick: (contact: Contact) => void;
  /** Keys have left the list, and not for the field. */
  readonly onLeave: () => void;
}

export function SendContactSuggestions({ contacts, query, onPick, onLeave }: SendContactSuggestionsProps) {
  const matches = matchingContacts(contacts, query);
  const leave = ({ currentTarget, relatedTarget, target }: FocusEvent) => {
    const isField = relatedTarget instanceof HTMLInputElement;
    if (!isField && !currentTarget.contains(relatedTarget) && document.activeElement !== target) {
      onLeave();
    }
  };
  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    moveFocus(event);
    // Who types on means the field, which gets this key, too.
    if (/^([^ ]|Backspace)$/u.test(event.key) && !event.ctrlKey && !event.metaKey) {
      event.currentTarget.closest('main')?.querySelector<HTMLElement>('[data-takes-focus]')?.focus();
    }
  };
  return (
    matches.length > 0 && (
      // biome-ignore lint/a11y/noStaticElementInteractions: its buttons take the keys.
      <div
        className={styles.suggestions}
        data-suggestions
        data-key="send_contact_suggestions"
        onKeyDown={onKeyDown}
        onBlur={leave}
      >
        <ContactList
          contacts={matches}
          pictureOf={(contact) => <SendRecipientAvatar contact={contact} size={36} />}
          onTap={onPick}
        />
      </div>
    )
  );
}
