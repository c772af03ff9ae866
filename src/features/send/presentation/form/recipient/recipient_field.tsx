import type { ClipboardEvent, FocusEvent, KeyboardEvent } from 'react';
import { exactText } from '#/design_system/controls/exact_text';
import { SendMessages } from '#/l10n/send_messages';
import styles from './recipient_field.module.css';

/** "bitcoin:" and all other kinds, but not "Address: ". */
const linkStart = /^\s*[a-z][a-z+]*:\S/i;

interface RecipientFieldProps {
  readonly text: string;
  readonly hint: string;
  readonly onTyped: (text: string) => void;
  /** As a text it would be no address, and its amount and memo would be lost. */
  readonly onLinkPasted?: (link: string) => void;
  readonly onDone: () => void;
  readonly viewKey?: string;
}

/** Takes the keyboard as soon as it is there. */
export function RecipientField({
  text,
  hint,
  onTyped,
  onLinkPasted,
  onDone,
  viewKey = 'send_destination',
}: RecipientFieldProps) {
  const leave = ({ target, relatedTarget }: FocusEvent) => {
    if (relatedTarget instanceof Element && relatedTarget.closest('[data-suggestions]')) {
      return;
    }
    // It stays the active one while the user is away in another app, to copy an address. What opens by itself above the page
    // gives the focus back, and till then half an address is no recipient.
    if (document.activeElement !== target && !target.closest('[inert]')) {
      onDone();
    }
  };
  const onPaste = (event: ClipboardEvent) => {
    const pasted = event.clipboardData.getData('text');
    if (onLinkPasted && linkStart.test(pasted)) {
      event.preventDefault();
      onLinkPasted(pasted);
    }
  };
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.nativeEvent.isComposing) {
      return;
    }
    if (event.key === 'Enter') {
      event.preventDefault();
      onDone();
    } else if (event.key === 'ArrowDown') {
      event.preventDefault(); // It would scroll the list away from the contact as well.
      const page = event.currentTarget.closest('main');
      page?.querySelector<HTMLElement>('[data-suggestions] button')?.focus();
    }
  };
  return (
    <label className={styles.field}>
      <strong className={styles.to}>{SendMessages.to}</strong>
      <input
        className={styles.text}
        value={text}
        placeholder={hint}
        aria-label={hint}
        // biome-ignore lint/a11y/noAutofocus: It stands in the place of what was tapped to type.
        autoFocus
        {...exactText}
        enterKeyHint="done"
        data-takes-focus
        data-key={viewKey}
        onChange={({ target }) => onTyped(target.value)}
        onPaste={onPaste}
        onBlur={leave}
        onKeyDown={onKeyDown}
      />
    </label>
  );
}
