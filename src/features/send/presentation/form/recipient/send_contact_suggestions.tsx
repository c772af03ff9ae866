import type { Contact } from '#/core/contacts/contact';
import { ContactList } from '#/features/contacts/presentation/contact_list';
import { matchingContacts } from './matching_contacts';
import styles from './send_contact_suggestions.module.css';
import { SendRecipientAvatar } from './send_recipient_avatar';

interface SendContactSuggestionsProps {
  /** Those of the wallet's coin. */
  readonly contacts: readonly Contact[];
  /** What is typed of the recipient so far. */
  readonly query: string;
  readonly onPick: (contact: Contact) => void;
}

export function SendContactSuggestions({ contacts, query, onPick }: SendContactSuggestionsProps) {
  const matches = matchingContacts(contacts, query);
  return (
    matches.length > 0 && (
      <div className={styles.suggestions} data-key="send_contact_suggestions">
        <ContactList
          contacts={matches}
          pictureOf={(contact) => <SendRecipientAvatar contact={contact} size={36} />}
          onTap={onPick}
        />
      </div>
    )
  );
}
