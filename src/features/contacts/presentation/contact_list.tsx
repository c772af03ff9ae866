import type { ReactNode } from 'react';
import type { Contact } from '#/core/contacts/contact';
import { contactSubtitle, contactTitle } from '#/core/contacts/contact_labels';
import { LazyRows } from '#/design_system/layout/lazy_rows';
import { GlassCard } from '#/design_system/surfaces/glass_card';
import { coinLogo } from '#/design_system/theme/coin_pictures';
import styles from './contact_list.module.css';

interface ContactListProps {
  readonly contacts: readonly Contact[];
  readonly onTap: (contact: Contact) => void;
  /** The logo of the contact's coin when left out. */
  readonly pictureOf?: (contact: Contact) => ReactNode;
  /** What else can be done with a contact, at the end of its row. */
  readonly actionsFor?: (contact: Contact) => ReactNode;
}

export function ContactList({ contacts, onTap, pictureOf = logoOf, actionsFor }: ContactListProps) {
  return (
    <GlassCard padding={0}>
      <LazyRows
        entries={contacts}
        keyOf={keyOf}
        estimatedHeight={68}
        isList
        build={(contact) => (
          <div className={styles.row}>
            <button
              type="button"
              className={styles.contact}
              data-key={`contact_${contact.id}`}
              data-ripple
              onClick={() => onTap(contact)}
            >
              {pictureOf(contact)}
              <span className={styles.texts}>
                <bdi className={styles.title} data-is-address={!contact.name && !contact.alias}>
                  {contactTitle(contact)}
                </bdi>
                <Subtitle text={contactSubtitle(contact)} />
              </span>
            </button>
            {actionsFor?.(contact)}
          </div>
        )}
      />
    </GlassCard>
  );
}

const keyOf = ({ id }: Contact) => id;

const logoOf = ({ coin }: Contact) => <img className={styles.logo} src={coinLogo(coin)} alt="" />;

/** What has no room beside the alias is left out: half of a shortened address would look like another one. */
function Subtitle({ text }: { text: string }) {
  return (
    <bdi className={styles.subtitle}>
      {text.split(' ').map((part) => (
        <span key={part} className={styles.part}>{`${part} `}</span>
      ))}
    </bdi>
  );
}
