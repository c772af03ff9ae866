import type { Icon } from '#/design_system/icons/create_icon';
import styles from './note_action.module.css';

interface NoteActionProps {
  readonly icon: Icon;
  readonly label: string;
  readonly disabled?: boolean;
  readonly isDangerous?: boolean;
  readonly viewKey: string;
  readonly onTap: () => void;
}

export function NoteAction({
  icon: ActionIcon,
  label,
  disabled,
  isDangerous = false,
  viewKey,
  onTap,
}: NoteActionProps) {
  return (
    <button
      type="button"
      className={styles.action}
      disabled={disabled}
      data-dangerous={isDangerous}
      data-key={viewKey}
      data-ripple
      onClick={onTap}
    >
      <ActionIcon size={18} />
      {label}
    </button>
  );
}
