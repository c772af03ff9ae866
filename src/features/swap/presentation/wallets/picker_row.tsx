/*
 * Draws one row of a picker as a button, with a check mark when it is chosen. It holds no state:
 * the caller supplies the content, says whether it is chosen and gets the tap.
 */
import type { ReactNode } from 'react';
import { CheckIcon } from '#/design_system/icons/icons';
import styles from './picker_row.module.css';

interface PickerRowProps {
  readonly logo: ReactNode;
  readonly title: string;
  readonly subtitle: ReactNode;
  readonly isChosen?: boolean;
  readonly end?: ReactNode;
  readonly viewKey: string;
  /** Left out: not now. */
  readonly onTap?: () => void;
}

/** Somebody who pays or is paid. */
export function PickerRow({ logo, title, subtitle, isChosen = false, end, viewKey, onTap }: PickerRowProps) {
  // Being tappable follows from onTap alone: without it the button is disabled but still drawn, so
  // somebody who can't be picked now stays in view.
  return (
    <button
      type="button"
      className={styles.row}
      aria-current={isChosen}
      disabled={!onTap}
      data-key={viewKey}
      data-ripple
      onClick={onTap}
    >
      {logo}
      <span className={styles.texts}>
        <span className={styles.names}>
          <bdi className={styles.title}>{title}</bdi>
          {subtitle}
        </span>
        {end && <span className={styles.end}>{end}</span>}
      </span>
      {isChosen && <CheckIcon size={20} className={styles.check} />}
    </button>
  );
}
