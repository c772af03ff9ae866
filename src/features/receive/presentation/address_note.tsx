/*
 * Shows a titled note next to an info icon; the caller brings both texts ready to read.
 */
import { InfoIcon } from '#/design_system/icons/icons';
import styles from './address_note.module.css';

export function AddressNote({ title, text }: { title: string; text: string }) {
  return (
    <div className={styles.note} data-key="receive_address_note">
      <InfoIcon size={20} />
      <div>
        <h2 className={styles.title}>{title}</h2>
        <p>{text}</p>
      </div>
    </div>
  );
}
