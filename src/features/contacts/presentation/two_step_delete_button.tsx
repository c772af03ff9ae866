import { useEffect, useRef, useState } from 'react';
import { IconButton } from '#/design_system/controls/icon_button';
import { takeFocus } from '#/design_system/controls/take_focus';
import { DeleteIcon } from '#/design_system/icons/icons';
import { ContactsMessages } from '#/l10n/contacts_messages';
import { hasLasted, startPatientTimer } from '#/toolkit/navigation/press_cover';
import { pressTimes } from '#/toolkit/navigation/press_times';
import styles from './two_step_delete_button.module.css';

const armedMs = 2600;
/** A screen reader says it to whoever uses keys, which takes longer than a look. So do the taps of a slow hand. */
const longArmedMs = 10_000;

interface TwoStepDeleteButtonProps {
  /** Says what is deleted. */
  readonly label: string;
  readonly onConfirmed: () => void;
}

/** Deletes on the second tap, when that comes soon enough. */
export function TwoStepDeleteButton({ label, onConfirmed }: TwoStepDeleteButtonProps) {
  const [isArmed, setIsArmed] = useState(false);
  const isFocused = useRef(false);
  const [givesFocusBack, setGivesFocusBack] = useState(false);
  useEffect(() => {
    const disarm = () => {
      setGivesFocusBack(isFocused.current);
      setIsArmed(false);
    };
    const usesKeys = document.activeElement?.matches('[data-armed]:focus-visible');
    const time = usesKeys || hasLasted() ? longArmedMs : armedMs;
    return isArmed ? startPatientTimer(time, disarm) : undefined;
  }, [isArmed]);
  const armedAt = useRef(0);
  const confirm = () => {
    if (performance.now() - armedAt.current < pressTimes.slowReaction) {
      return; // Still the first tap, of a hand that shakes.
    }
    setIsArmed(false);
    onConfirmed();
  };
  return isArmed ? (
    <button
      ref={takeFocus}
      type="button"
      className={styles.armed}
      aria-label={`${ContactsMessages.confirmDelete}: ${label}`}
      data-key="contact_delete_confirm"
      data-armed
      data-ripple
      onFocus={() => {
        isFocused.current = true;
      }}
      onBlur={() => {
        isFocused.current = false;
      }}
      onClick={confirm}
    >
      {ContactsMessages.confirmDelete}
    </button>
  ) : (
    <IconButton
      ref={givesFocusBack ? takeFocus : undefined}
      label={label}
      icon={DeleteIcon}
      size={20}
      className={styles.idle}
      viewKey="contact_delete"
      onPressed={() => {
        armedAt.current = performance.now();
        setIsArmed(true);
      }}
    />
  );
}
