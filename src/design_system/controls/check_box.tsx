import styles from './check_box.module.css';

interface CheckBoxProps {
  readonly isChecked: boolean;
  /** Left out: the box is disabled. */
  readonly onChanged?: (isChecked: boolean) => void;
  readonly viewKey?: string;
}

/** Belongs into the `<label>` that says what it means. */
export function CheckBox({ isChecked, onChanged, viewKey }: CheckBoxProps) {
  return (
    <input
      type="checkbox"
      className={styles.box}
      checked={isChecked}
      disabled={!onChanged}
      data-key={viewKey}
      onChange={({ target }) => onChanged?.(target.checked)}
    />
  );
}
