import { bridgeProviderId, nativeProviderId } from '../../domain/swap_provider';
import styles from './provider_chip.module.css';

const dollarLogo = '/logos/tdusd.svg';

/** Other providers' logos are theirs. */
const logos = new Map([
  [nativeProviderId, dollarLogo],
  [bridgeProviderId, dollarLogo],
]);

/** The round sign of a provider: its logo, or the first letters of its id. */
export function ProviderChip({ provider }: { provider: string }) {
  const id = provider.toLowerCase();
  const logo = logos.get(id);
  return (
    <span className={styles.chip} aria-hidden="true">
      {logo ? <img className={styles.logo} src={logo} alt="" /> : [...id].slice(0, 2).join('').toUpperCase()}
    </span>
  );
}
