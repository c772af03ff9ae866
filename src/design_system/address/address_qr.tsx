import styles from './address_qr.module.css';
import { QrCode } from './qr_code';

interface AddressQrProps {
  readonly data: string;
  /** Side of the code. */
  readonly size: number;
  /** Around the code, inside its card. */
  readonly padding: number;
}

export function AddressQr({ data, size, padding }: AddressQrProps) {
  return (
    <div className={styles.card} style={{ width: size, height: size, padding }}>
      <QrCode data={data} side={size} />
    </div>
  );
}
