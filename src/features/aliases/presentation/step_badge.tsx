/*
 * Draws a large icon in a badge. The colour is set on the badge, where the stylesheet and the icon
 * can inherit it.
 */
import type { Icon } from '#/design_system/icons/create_icon';
import styles from './step_badge.module.css';

interface StepBadgeProps {
  readonly icon: Icon;
  readonly color: string;
  readonly viewKey: string;
}

export function StepBadge({ icon: BadgeIcon, color, viewKey }: StepBadgeProps) {
  return (
    <span className={styles.badge} style={{ color }} data-key={viewKey}>
      <BadgeIcon size={40} strokeWidth={2.5} />
    </span>
  );
}
