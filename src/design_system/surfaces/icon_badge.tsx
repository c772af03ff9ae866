import type { Icon } from '../icons/create_icon';
import styles from './icon_badge.module.css';

interface IconBadgeProps {
  readonly icon: Icon;
  /** The accent's primary colour when left out. */
  readonly color?: string;
}

/** The round sign at the head of a sheet. */
export function IconBadge({ icon: BadgeIcon, color }: IconBadgeProps) {
  return (
    <div className={styles.badge} style={{ color }}>
      <BadgeIcon size={26} />
    </div>
  );
}
