/*
 * Draws one button of a sheet, an icon beside its label, and hands the tap to its caller. The
 * danger flag reaches only a data attribute for the stylesheet, so the row asks for no
 * confirmation of its own.
 */
import type { Icon } from '#/design_system/icons/create_icon';
import styles from './action_row.module.css';

interface ActionRowProps {
  readonly label: string;
  readonly icon: Icon;
  readonly isDangerous?: boolean;
  readonly viewKey: string;
  readonly onTap: () => void;
}

/** One thing to do, in a sheet of several. */
export function ActionRow({ label, icon: RowIcon, isDangerous = false, viewKey, onTap }: ActionRowProps) {
  return (
    <button
      type="button"
      className={styles.row}
      data-dangerous={isDangerous}
      data-key={viewKey}
      data-ripple
      onClick={onTap}
    >
      <RowIcon size={22} className={styles.icon} />
      {label}
    </button>
  );
}
