import { shortenAddress } from '#/core/dapps/shorten_address';
import styles from './short_address.module.css';
import { showInvisible } from './show_invisible';

export function ShortAddress({ address }: { address: string }) {
  return <bdi className={styles.address}>{showInvisible(shortenAddress(address))}</bdi>;
}
