import type { Contact } from '#/core/contacts/contact';
import { WalletIcon } from '#/design_system/icons/icons';
import { hueOf, initialsOf } from './recipient_avatar_look';
import styles from './send_recipient_avatar.module.css';

interface SendRecipientAvatarProps {
  readonly contact?: Contact | null;
  /** Of somebody who is no contact. */
  readonly label?: string;
  readonly size: number;
}

/** Initials in a colour of their own, by which a recipient is known again; a wallet where there is only an address. */
export function SendRecipientAvatar({ contact, label = '', size }: SendRecipientAvatarProps) {
  const name = contact ? contact.name || contact.alias : label;
  const look = { '--size': `${size}px`, '--hue': hueOf(contact?.id ?? label) };
  return (
    <span className={styles.avatar} style={look} data-named={name !== ''} aria-hidden="true">
      {name ? initialsOf(name) : <WalletIcon size={size / 2} />}
    </span>
  );
}
