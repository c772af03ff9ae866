import { AccentFieldLabel } from '#/design_system/surfaces/accent_field_label';
import styles from './address_head.module.css';

/** Above an address: whose it is, and on which network alone it can be paid. */
export function AddressHead({ label, network }: { label: string; network: string }) {
  return (
    <div className={styles.head}>
      <AccentFieldLabel text={label} />
      <span className={styles.network}>{network}</span>
    </div>
  );
}
