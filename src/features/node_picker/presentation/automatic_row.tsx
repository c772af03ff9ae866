/*
 * Draws the row that hands the choice of node over to the app. It keeps no state: the parent says
 * whether automatic mode is on and whether the fastest node is still being sought.
 */
import { BoltIcon, CheckCircleIcon } from '#/design_system/icons/icons';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { NodePickerMessages } from '#/l10n/node_picker_messages';
import styles from './node_row.module.css';

interface AutomaticRowProps {
  readonly isChosen: boolean;
  /**
   * Adds the spinner but doesn't disable the button, so whoever handles the tap has to ignore a
   * second one.
   */
  readonly isPicking: boolean;
  readonly onTap: () => void;
}

export function AutomaticRow({ isChosen, isPicking, onTap }: AutomaticRowProps) {
  const RowIcon = isChosen ? CheckCircleIcon : BoltIcon;
  return (
    <button
      type="button"
      className={styles.choice}
      aria-pressed={isChosen}
      data-key="node_automatic"
      data-ripple
      onClick={onTap}
    >
      <RowIcon size={22} className={styles.icon} />
      <span className={styles.names}>
        <span className={styles.title}>{NodePickerMessages.automatic}</span>
        <span className={styles.subtitle}>{NodePickerMessages.automaticBody}</span>
      </span>
      {isPicking && <ProgressCircle size={18} thickness={2.5} />}
    </button>
  );
}
