/*
 * Draws a search field above the contacts that match it. The query is plain local state, and the
 * matches are worked out anew on each render. Contacts that aren't known yet, an empty book and a
 * search without a match are three different cases, and the difference decides what stands below
 * the field.
 */
import { useRef, useState } from 'react';
import { normalizeAlias } from '#/core/address/alias_format';
import type { CoinType } from '#/core/coins/coin_type';
import type { Contact } from '#/core/contacts/contact';
import { SearchField } from '#/design_system/controls/search_field';
import { ErrorView } from '#/design_system/views/error_view';
import { ContactsMessages } from '#/l10n/contacts_messages';
import { ContactList } from './contact_list';
import styles from './contact_picker_view.module.css';
import { NoContacts } from './no_contacts';

interface ContactPickerViewProps {
  readonly coin: CoinType;
  /** Those of the coin. Null: nobody knows them yet. */
  readonly contacts: readonly Contact[] | null;
  /** They could not be read. Left out: they are, or will be in a moment. */
  readonly onRetry?: () => void;
  readonly onPick: (contact: Contact) => void;
  readonly onAdd: () => void;
}

export function ContactPickerView({ coin, contacts, onRetry, onPick, onAdd }: ContactPickerViewProps) {
  const sheet = useRef<HTMLDivElement>(null);
  const [query, setQuery] = useState('');
  // Zero until the first search, then the parent's height at that moment. If that was 480, it
  // stays 480 when the matches would need just 200.
  const [minHeight, setMinHeight] = useState(0);
  // Normalized like an alias, while the contacts' texts are merely put in lower case. An empty
  // query is part of any text, so the whole list shows.
  const wanted = normalizeAlias(query);
  // Stays undefined while the contacts are null, so neither the list nor the "nobody" view is
  // drawn.
  const found = contacts?.filter(({ name, alias, address }) =>
    [name, alias, address].some((text) => text.toLowerCase().includes(wanted)),
  );
  const search = (text: string) => {
    // A shorter list must not move the field away from under the finger.
    setMinHeight((height) => height || (sheet.current?.parentElement?.clientHeight ?? 0));
    setQuery(text);
  };
  // Adding is offered when the coin has no contacts at all, not when a search finds none.
  return (
    <div ref={sheet} className={styles.sheet} style={{ minHeight }}>
      <div className={styles.top}>
        <h2 className="title-large">{ContactsMessages.title}</h2>
        <SearchField
          hint={ContactsMessages.searchHint}
          value={query}
          autoFocus
          viewKey="contact_search"
          onChange={search}
        />
      </div>
      {onRetry && <ErrorView {...ContactsMessages.unreadable} onRetry={onRetry} />}
      {found && found.length > 0 && <ContactList contacts={found} onTap={onPick} />}
      {found?.length === 0 && <NoContacts coin={coin} onAdd={contacts?.length === 0 ? onAdd : undefined} />}
    </div>
  );
}
