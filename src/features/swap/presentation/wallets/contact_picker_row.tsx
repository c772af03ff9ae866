/*
 * Draws a contact as a row of the picker, with the logo of its coin, its title and whatever
 * handles it has. It looks nothing up itself: the caller says when the alias is being resolved,
 * and a progress circle then stands at the row's end.
 */
import type { Contact } from '#/core/contacts/contact';
import { contactTitle } from '#/core/contacts/contact_labels';
import { AddressLine } from '#/design_system/address/address_line';
import { coinLogo } from '#/design_system/theme/coin_pictures';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { PickerRow } from './picker_row';
import styles from './picker_row.module.css';

interface ContactPickerRowProps {
  readonly contact: Contact;
  readonly isResolving: boolean;
  /**
   * Left out while any contact is being resolved, so that no second one can be picked meanwhile.
   */
  readonly onTap?: () => void;
}

export function ContactPickerRow({ contact, isResolving, onTap }: ContactPickerRowProps) {
  const { address, alias, coin, id } = contact;
  return (
    <PickerRow
      logo={<img className={styles.logo} src={coinLogo(coin)} alt="" />}
      title={contactTitle(contact)}
      subtitle={
        <span className={styles.handles}>
          {alias && <bdi className={styles.alias}>@{alias}</bdi>}
          {address && <AddressLine address={address} emphasisChars={0} className={styles.address} />}
        </span>
      }
      end={isResolving && <ProgressCircle size={20} thickness={2.5} />}
      viewKey={`swap_receiver_contact_${id}`}
      onTap={onTap}
    />
  );
}
