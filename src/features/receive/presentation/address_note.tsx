import { InfoIcon } from '#/design_system/icons/icons';
import { ReceiveMessages } from '#/l10n/receive_messages';
import styles from './address_note.module.css';

export function AddressNote({ text }: { text: string }) {
  return (
    <div className={styles.note} data-key="receive_address_note">
      <InfoIcon size={20} />
      <div>
        <h2 className={styles.title}>{ReceiveMessages.newAddress}</h2>
        <p>{text}</p>
      </div>
    </div>
  );
}
