/*
 * Draws the address book from its props alone and reports taps through callbacks. `ContactsView`
 * chooses between an error, an empty book and the chains; `Chains` then narrows the contacts to
 * one coin and lists them with their actions. The view keeps no selection of its own: a tapped tab
 * changes only when the parent passes a new `coin`.
 */
import { CoinType } from '#/core/coins/coin_type';
import type { Contact } from '#/core/contacts/contact';
import { contactTitle } from '#/core/contacts/contact_labels';
import { HeaderCircleButton } from '#/design_system/controls/header_circle_button';
import { IconButton } from '#/design_system/controls/icon_button';
import { AddIcon, ArrowUpRightIcon, ContactsIcon } from '#/design_system/icons/icons';
import { ZareriScaffold } from '#/design_system/surfaces/zareri_scaffold';
import { EmptyView } from '#/design_system/views/empty_view';
import { ErrorView } from '#/design_system/views/error_view';
import { ContactsMessages } from '#/l10n/contacts_messages';
import { ChainChips } from './chain_chips';
import { ContactChainChip } from './contact_chain_chip';
import { ContactList } from './contact_list';
import styles from './contacts_view.module.css';
import { NoContacts } from './no_contacts';
import { TwoStepDeleteButton } from './two_step_delete_button';

interface ContactsViewProps {
  /** Null: nobody knows them yet. */
  readonly contacts: readonly Contact[] | null;
  /** They could not be read. Left out: they are, or will be in a moment. */
  readonly onRetry?: () => void;
  /** Of the wallet that payments would come from. */
  readonly activeCoin: CoinType | null;
  /** Whose contacts are shown. */
  readonly coin: CoinType;
  /**
   * Gets the tapped chain, also when that one is already selected.
   */
  readonly onSelect: (coin: CoinType) => void;
  readonly onBack: () => void;
  readonly onAdd: () => void;
  readonly onEdit: (contact: Contact) => void;
  /**
   * Called after the confirming tap, so the receiver needs no question of its own.
   */
  readonly onDelete: (contact: Contact) => void;
  /**
   * Comes only from contacts on the chain of `activeCoin`.
   */
  readonly onSend: (contact: Contact) => void;
}

/**
 * Null contacts without `onRetry` leave the body blank, so a book that is still loading is never
 * called empty. An empty array means that there are no contacts on any chain; one that is empty
 * for the selected coin only is left to `Chains`.
 */
export function ContactsView(props: ContactsViewProps) {
  const { contacts, onRetry, onBack, onAdd } = props;
  return (
    <ZareriScaffold
      title={ContactsMessages.title}
      onBack={onBack}
      action={
        <HeaderCircleButton semanticLabel={ContactsMessages.addContact} viewKey="contacts_add" onTap={onAdd}>
          <AddIcon size={22} />
        </HeaderCircleButton>
      }
    >
      {onRetry && <ErrorView {...ContactsMessages.unreadable} onRetry={onRetry} />}
      {contacts?.length === 0 && (
        <EmptyView
          title={ContactsMessages.emptyTitle}
          icon={ContactsIcon}
          message={ContactsMessages.emptyBody}
          actionLabel={ContactsMessages.addContact}
          onAction={onAdd}
        />
      )}
      {contacts && contacts.length > 0 && <Chains {...props} contacts={contacts} />}
    </ZareriScaffold>
  );
}

/**
 * Narrows the contacts to a list that is known, so `Chains` needs no check for null.
 */
interface ChainsProps extends ContactsViewProps {
  readonly contacts: readonly Contact[];
}

/**
 * The list is keyed by the coin, so changing tabs builds it anew and an armed delete button
 * doesn't carry over to another chain.
 */
function Chains({ contacts, activeCoin, coin, onSelect, onAdd, onEdit, onDelete, onSend }: ChainsProps) {
  // Serves both the list and the counts. With two TRON contacts and one for Bitcoin, those tabs
  // show 2 and 1, and all others 0. Coins are compared by identity, so contacts must hold the
  // `CoinType` instances themselves.
  const ofCoin = (coin: CoinType) => contacts.filter((contact) => contact.coin === coin);
  const shown = ofCoin(coin);
  return (
    <div className={styles.page}>
      <div className={styles.tabs}>
        <ChainChips selected={coin} viewKey="contacts_chain_tabs">
          {CoinType.values.map((tab) => (
            <ContactChainChip
              key={tab.name}
              coin={tab}
              isSelected={tab === coin}
              count={`${ofCoin(tab).length}`}
              viewKey={`contacts_chain_tab_${tab.name}`}
              onTap={() => onSelect(tab)}
            />
          ))}
        </ChainChips>
      </div>
      {shown.length > 0 ? (
        <ContactList
          key={coin.name}
          contacts={shown}
          onTap={onEdit}
          actionsFor={(contact) => (
            <span className={styles.actions}>
              {contact.coin === activeCoin && (
                <IconButton
                  label={ContactsMessages.sendTo(contactTitle(contact))}
                  icon={ArrowUpRightIcon}
                  size={20}
                  className={styles.send}
                  viewKey="contact_send"
                  onPressed={() => onSend(contact)}
                />
              )}
              <TwoStepDeleteButton
                label={ContactsMessages.delete(contactTitle(contact))}
                onConfirmed={() => onDelete(contact)}
              />
            </span>
          )}
        />
      ) : (
        <NoContacts coin={coin} onAdd={onAdd} />
      )}
    </div>
  );
}
