/*
 * Folds data away behind a button and calls read only when somebody opens it. The text in the
 * state is also the mark of being open: null is closed, so even an empty text counts as shown.
 * Closing drops the text, and the next opening reads it anew. The button's id goes to the box as
 * its label.
 */
import { useId, useState } from 'react';
import { ChevronDownIcon, ChevronUpIcon } from '#/design_system/icons/icons';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import styles from './shown_data.module.css';
import { TextBox, type TextBoxProps } from './text_box';

interface ShownDataProps extends Pick<TextBoxProps, 'height' | 'viewKey'> {
  /** Asked once somebody wants to see it. */
  readonly read: () => string;
  readonly toggleKey: string;
}

/** What a site sent, byte for byte, for those who can read it. */
export function ShownData({ read, toggleKey, ...box }: ShownDataProps) {
  const id = useId();
  const [text, setText] = useState<string | null>(null);
  const isShown = text !== null;
  const Icon = isShown ? ChevronUpIcon : ChevronDownIcon;
  return (
    <div className={styles.section}>
      <button
        type="button"
        id={id}
        className={styles.toggle}
        aria-expanded={isShown}
        data-key={toggleKey}
        data-ripple
        onClick={() => setText(isShown ? null : read())}
      >
        {isShown ? AccountDappMessages.hideData : AccountDappMessages.showData}
        <Icon size={18} />
      </button>
      {isShown && <TextBox {...box} text={text} isCode labelId={id} />}
    </div>
  );
}
