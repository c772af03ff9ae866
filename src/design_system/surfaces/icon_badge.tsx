import type { Icon } from '../icons/create_icon';
import styles from './icon_badge.module.css';

interface IconBadgeProps {
  readonly icon: Icon;
  /** The accent's primary colour when left out. */
  readonly color?: string;
  /** For a page that only tells how something went. */
  readonly isLarge?: boolean;
  readonly viewKey?: string;
}

/** The round sign at the head of a sheet. */
export function IconBadge({ icon: BadgeIcon, color, isLarge = false, viewKey }: IconBadgeProps) {
  return (
    <div className={styles.badge} style={{ color }} data-large={isLarge} data-key={viewKey}>
      {isLarge ? <BadgeIcon size={40} strokeWidth={2.5} /> : <BadgeIcon size={26} />}
    </div>
  );
}
