/*
 * Says that a coin has no contacts to show and, when given `onAdd`, offers a button to add one.
 */
import type { CoinType } from '#/core/coins/coin_type';
import { GlassButton } from '#/design_system/controls/glass_button';
import { AddIcon } from '#/design_system/icons/icons';
import { ContactsMessages } from '#/l10n/contacts_messages';
import styles from './no_contacts.module.css';

interface NoContactsProps {
  /**
   * Only its display name is used, within the message.
   */
  readonly coin: CoinType;
  /** Left out: there are contacts, but none that is looked for. */
  readonly onAdd?: () => void;
}

/**
 * The message is the same either way, so a fruitless search also reads as having no contacts for
 * the coin.
 */
export function NoContacts({ coin, onAdd }: NoContactsProps) {
  return (
    <div className={styles.place}>
      <p className="body-medium">{ContactsMessages.contactsEmptyForCoin(coin.displayName)}</p>
      {onAdd && (
        <GlassButton
          label={ContactsMessages.addContact}
          variant="secondary"
          icon={<AddIcon size={20} />}
          viewKey="contacts_add_for_coin"
          onPressed={onAdd}
        />
      )}
    </div>
  );
}
