import { countryFlag } from '../icons/country_flag';
import { GlobeIcon } from '../icons/icons';
import styles from './country_flag_badge.module.css';

interface CountryFlagBadgeProps {
  /** Two letters; null where the country isn't known. */
  readonly countryCode: string | null;
  readonly semanticLabel: string;
}

/** A small flag, or a globe where the app has none for the country. */
export function CountryFlagBadge({ countryCode, semanticLabel }: CountryFlagBadgeProps) {
  const flag = countryCode && countryFlag(countryCode);
  return (
    <span className={styles.badge} role="img" aria-label={semanticLabel}>
      {flag ? <img className={styles.flag} src={flag} alt="" /> : <GlobeIcon size={18} />}
    </span>
  );
}
