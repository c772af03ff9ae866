import type { MouseEventHandler } from 'react';
import { CheckIcon, CopyIcon } from '#/design_system/icons/icons';
import { SendMessages } from '#/l10n/send_messages';
import styles from './send_copy_button.module.css';

interface SendCopyButtonProps {
  readonly isCopied: boolean;
  /** Which one of several hashes. */
  readonly of: string;
  readonly onPressed: MouseEventHandler<HTMLButtonElement>;
}

export function SendCopyButton({ isCopied, of, onPressed }: SendCopyButtonProps) {
  return (
    <button
      type="button"
      className={styles.button}
      aria-label={`${isCopied ? SendMessages.copied : SendMessages.copy} ${of}`}
      data-key="send_success_copy_hash"
      data-ripple
      onClick={onPressed}
    >
      <span className={styles.label} data-copied="false" data-shown={!isCopied}>
        <CopyIcon size={16} />
        <span>{SendMessages.copy}</span>
      </span>
      <span className={styles.label} data-copied="true" data-shown={isCopied}>
        <CheckIcon size={16} />
        <span>{SendMessages.copied}</span>
      </span>
    </button>
  );
}
