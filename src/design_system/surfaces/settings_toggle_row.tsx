import type { Ref } from 'react';
import { GradientToggle } from '../controls/gradient_toggle';
import type { Icon } from '../icons/create_icon';
import styles from './settings_row.module.css';

interface SettingsToggleRowProps {
  readonly icon: Icon;
  /** Fills the tile behind the icon. */
  readonly iconBackground: string;
  readonly title: string;
  /** Stands under the whole row. */
  readonly description?: string;
  readonly value: boolean;
  /** Is given the new value, whatever part of the row was tapped. Left out: the toggle is disabled. */
  readonly onChanged?: (value: boolean) => void;
  readonly viewKey?: string;
  readonly toggleRef?: Ref<HTMLButtonElement>;
}

/** A row of a `SettingsSection` that turns something on and off. */
export function SettingsToggleRow({
  icon: RowIcon,
  iconBackground,
  title,
  description,
  value,
  onChanged,
  viewKey,
  toggleRef,
}: SettingsToggleRowProps) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the toggle is a button, which a label can have.
    <label className={styles.toggleRow} data-ripple={onChanged && true}>
      <span className={styles.toggleLine}>
        <span className={styles.tile} style={{ background: iconBackground }}>
          <RowIcon size={20} />
        </span>
        <span className={styles.title}>{title}</span>
        <GradientToggle
          ref={toggleRef}
          value={value}
          onChanged={onChanged}
          semanticLabel={title}
          viewKey={viewKey}
        />
      </span>
      {description && <span className={styles.subtitle}>{description}</span>}
    </label>
  );
}
