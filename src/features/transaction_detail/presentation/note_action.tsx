/*
 * Renders a button with an icon before its label. What a tap does, how it looks and whether it is
 * disabled come from the caller; the one thing kept here is whether the button is given takeFocus
 * when it first appears.
 */
import { useState } from 'react';
import { takeFocus } from '#/design_system/controls/take_focus';
import type { Icon } from '#/design_system/icons/create_icon';
import styles from './note_action.module.css';

interface NoteActionProps {
  readonly icon: Icon;
  readonly label: string;
  readonly disabled?: boolean;
  readonly isDangerous?: boolean;
  /** It takes the place of what had the keyboard's focus. */
  readonly isSuccessor?: boolean;
  readonly viewKey: string;
  readonly onTap: () => void;
}

export function NoteAction({
  icon: ActionIcon,
  label,
  disabled,
  isDangerous = false,
  isSuccessor = false,
  viewKey,
  onTap,
}: NoteActionProps) {
  // Settled at mount: a later change of isSuccessor is ignored. Otherwise React would call the
  // newly attached ref on a button that has long been there, and the focus could jump.
  const [place] = useState(() => (isSuccessor ? takeFocus : undefined));
  return (
    <button
      ref={place}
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
