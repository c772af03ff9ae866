/*
 * Shows a shortened address in its own bidi isolate; shortening runs before showInvisible, so a
 * written-out [U+…] is never cut in half.
 */
import { shortenAddress } from '#/core/address/shorten_address';
import styles from './short_address.module.css';
import { showInvisible } from './show_invisible';

interface ShortAddressProps {
  readonly address: string;
  readonly shorten?: (address: string) => string;
}

export function ShortAddress({ address, shorten = shortenAddress }: ShortAddressProps) {
  return <bdi className={styles.address}>{showInvisible(shorten(address))}</bdi>;
}
