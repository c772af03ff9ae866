import type { ReactElement } from 'react';
import styles from './create_icon.module.css';

export interface IconProps {
  readonly size?: number;
  readonly strokeWidth?: number;
  /** Fills the outline, for something that is on. */
  readonly filled?: boolean;
  readonly className?: string;
}

export type Icon = (props: IconProps) => ReactElement;

/** A directional icon is mirrored where text runs to the left; a solid one has no lines. */
type IconKind = 'directional' | 'solid';

/** An icon in the colour of the text around it. Assistive technology skips it: the label belongs to the control. */
/* @__NO_SIDE_EFFECTS__ */
export function createIcon(path: string, kind?: IconKind): Icon {
  const solid = kind === 'solid';
  const baseClass = kind === 'directional' ? `${styles.icon} ${styles.directional}` : styles.icon;
  return ({ size = 24, strokeWidth = 2, filled = solid, className }) => (
    <svg
      className={className ? `${baseClass} ${className}` : baseClass}
      width={size}
      height={size}
      viewBox="0 0 24 24"
      fill={filled ? 'currentColor' : 'none'}
      fillRule="evenodd"
      stroke={solid ? 'none' : 'currentColor'}
      strokeWidth={strokeWidth}
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden="true"
    >
      <path d={path} />
    </svg>
  );
}
