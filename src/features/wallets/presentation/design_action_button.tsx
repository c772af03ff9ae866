/*
 * Draws a native button with its icon before the label. `isPrimary` only chooses the CSS class,
 * and `viewKey` ends up in `data-key`.
 */
import type { ReactNode } from 'react';
import { tint } from '#/design_system/theme/tint';
import styles from './design_action_button.module.css';

interface DesignActionButtonProps {
  readonly label: string;
  readonly icon: ReactNode;
  readonly isPrimary?: boolean;
  readonly viewKey: string;
  readonly onTap: () => void;
}

/**
 * Custom properties for the stylesheet, given to both kinds of button.
 */
const tints = { '--fill': tint(0xb3141e34), '--border': tint(0x475a8cdc) };

/** One of the two large ways on from an empty list. */
export function DesignActionButton({
  label,
  icon,
  isPrimary = false,
  viewKey,
  onTap,
}: DesignActionButtonProps) {
  return (
    <button
      type="button"
      className={isPrimary ? styles.primary : styles.secondary}
      style={tints}
      data-ripple
      data-key={viewKey}
      onClick={onTap}
    >
      {icon}
      {label}
    </button>
  );
}
