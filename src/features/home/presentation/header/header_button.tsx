import type { Icon } from '#/design_system/icons/create_icon';
import styles from './header_button.module.css';

interface HeaderButtonProps {
  readonly label: string;
  readonly icon: Icon;
  /** Left out: the button is disabled. */
  readonly onTap?: () => void;
  readonly viewKey: string;
}

/** A round button at the upper edge of the home. */
export function HeaderButton({ label, icon: ButtonIcon, onTap, viewKey }: HeaderButtonProps) {
  return (
    <button
      type="button"
      className={styles.button}
      title={label}
      aria-label={label}
      disabled={!onTap}
      data-key={viewKey}
      data-ripple
      onClick={onTap}
    >
      <ButtonIcon size={21} />
    </button>
  );
}
