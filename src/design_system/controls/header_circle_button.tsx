/*
 * Draws a button as wide as it is high around the icon it is given, and passes its fill to the
 * style sheet as a custom property.
 */
import type { ReactNode } from 'react';
import { tint } from '../theme/tint';
import styles from './header_circle_button.module.css';

interface HeaderCircleButtonProps {
  readonly onTap: () => void;
  /**
   * An icon without text gives screen readers nothing to read, so the name has to come from here.
   */
  readonly semanticLabel?: string;
  readonly size?: number;
  readonly viewKey?: string;
  /** The icon. */
  readonly children: ReactNode;
}

const fill = tint(0xff14151f);

export function HeaderCircleButton({
  onTap,
  semanticLabel,
  size = 40,
  viewKey,
  children,
}: HeaderCircleButtonProps) {
  return (
    <button
      type="button"
      className={styles.button}
      style={{ '--fill': fill, width: size, height: size }}
      aria-label={semanticLabel}
      data-key={viewKey}
      data-ripple
      onClick={onTap}
    >
      {children}
    </button>
  );
}
