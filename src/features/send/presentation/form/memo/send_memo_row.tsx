/*
 * Shows the memo as a row to tap, or an invitation to add one. A refusal outweighs a memo already
 * written: its text is hidden, the arrow goes away and the row is disabled even with an onTap.
 */
import { ChevronRightIcon, MessageIcon, MessageOffIcon } from '#/design_system/icons/icons';
import { SendMessages } from '#/l10n/send_messages';
import styles from './send_memo_row.module.css';

interface SendMemoRowProps {
  readonly memo: string;
  /** The recipient can't be sent one. */
  readonly isRefused: boolean;
  /** Left out: not now. */
  readonly onTap?: () => void;
}

/** What the recipient gets to read. */
export function SendMemoRow({ memo, isRefused, onTap }: SendMemoRowProps) {
  // An empty memo has to give way to the invitation, which ?? would not do.
  const text = isRefused ? SendMessages.memoNotAccepted : memo || SendMessages.addMemo;
  return (
    <button
      type="button"
      className={styles.row}
      disabled={isRefused || !onTap}
      data-refused={isRefused}
      data-empty={isRefused || memo === ''}
      data-key="send_memo_row"
      data-ripple
      onClick={onTap}
    >
      {isRefused ? <MessageOffIcon size={20} /> : <MessageIcon size={20} />}
      <span className={styles.text} dir="auto">
        {text}
      </span>
      {!isRefused && <ChevronRightIcon size={18} />}
    </button>
  );
}
