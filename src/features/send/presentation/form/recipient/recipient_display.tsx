/*
 * Shows a chosen recipient: an avatar, a name if there is one, and the address if it is known. A
 * saved contact's title takes the place of the alias as it was written.
 */
import type { Contact } from '#/core/contacts/contact';
import { contactTitle } from '#/core/contacts/contact_labels';
import { AddressLine } from '#/design_system/address/address_line';
import styles from './recipient_display.module.css';
import { SendRecipientAvatar } from './send_recipient_avatar';

interface RecipientDisplayProps {
  /** An address, or an alias after "@". */
  readonly recipient: string;
  /** Where the alias leads, once that is known. */
  readonly aliasAddress: string | null;
  /** Null: nobody whom the user has saved. */
  readonly contact: Contact | null;
}

export function RecipientDisplay({ recipient, aliasAddress, contact }: RecipientDisplayProps) {
  const isAlias = recipient.startsWith('@');
  // Null until the alias is resolved; the address line is left out till then.
  const address = isAlias ? aliasAddress : recipient;
  // An unnamed recipient can be told only by the address, so 4 of its characters are emphasised at
  // the ends' setting rather than 0.
  const isNamed = isAlias || contact !== null;
  return (
    <span className={styles.recipient}>
      <SendRecipientAvatar contact={contact} label={isAlias ? recipient.slice(1) : ''} size={32} />
      <span className={styles.texts} data-named={isNamed}>
        {isNamed && <bdi className={styles.title}>{contact ? contactTitle(contact) : recipient}</bdi>}
        {address && (
          <AddressLine
            address={address}
            emphasisChars={isNamed ? 0 : 4}
            className={styles.address}
            viewKey="send_recipient_address"
          />
        )}
      </span>
    </span>
  );
}
