/*
 * Draws the given picture as a 52-pixel square; the empty alt text hides it from screen readers.
 */
import styles from './pin_hero_logo.module.css';

export function PinHeroLogo({ asset }: { asset: string }) {
  return <img className={styles.logo} src={asset} alt="" width={52} height={52} />;
}
