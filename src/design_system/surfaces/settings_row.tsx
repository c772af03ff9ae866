/*
 * Draws one line of settings as a single button: icon tile, title with an optional subtitle,
 * current value and chevron. It keeps no state; the owner passes in what is set and decides what a
 * tap does.
 */
import type { Icon } from '../icons/create_icon';
import { ChevronRightIcon } from '../icons/icons';
import styles from './settings_row.module.css';

interface SettingsRowProps {
  readonly icon: Icon;
  /** Fills the tile behind the icon. */
  readonly iconBackground: string;
  /**
   * An unset colour leaves the inline style empty, so the stylesheet decides. The same goes for
   * the title and subtitle colours.
   */
  readonly iconColor?: string;
  readonly title: string;
  readonly titleColor?: string;
  readonly subtitle?: string;
  readonly subtitleColor?: string;
  /** What is set now. */
  readonly value?: string;
  readonly onTap: () => void;
  readonly viewKey?: string;
}

export function SettingsRow({
  icon: RowIcon,
  iconBackground,
  iconColor,
  title,
  titleColor,
  subtitle,
  subtitleColor,
  value,
  onTap,
  viewKey,
}: SettingsRowProps) {
  // An empty subtitle or value is left out just like a missing one. The `bdi` around the value
  // isolates its writing direction, so a value in another script can't reorder the text beside it.
  return (
    <button
      type="button"
      className={styles.row}
      // The same whatever is set, so that keys go on there when the page around it was drawn anew.
      data-name={title}
      data-key={viewKey}
      data-ripple
      onClick={onTap}
    >
      <span className={styles.tile} style={{ background: iconBackground, color: iconColor }}>
        <RowIcon size={20} />
      </span>
      <span className={styles.texts}>
        <span className={styles.names}>
          <span className={styles.title} style={{ color: titleColor }}>
            {title}
          </span>
          {subtitle && (
            <span className={styles.subtitle} style={{ color: subtitleColor }}>
              {subtitle}
            </span>
          )}
        </span>
        {value && <bdi className={styles.value}>{value}</bdi>}
      </span>
      <ChevronRightIcon size={20} className={styles.chevron} />
    </button>
  );
}
