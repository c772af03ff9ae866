/*
 * Builds the deletion alert from AppAlert and AppAlertTextField and keeps the typed word as its
 * only state. The word decides whether a confirm handler exists, and the button and the Enter key
 * share that handler. The dialog doesn't close or delete anything itself; it reports the choice
 * through onClosed, and the caller acts on it.
 */
import { useState } from 'react';
import { AlertMessages } from '#/l10n/alert_messages';
import { DeleteWalletMessages } from '#/l10n/delete_wallet_messages';
import { AppAlert } from './app_alert';
import { AppAlertTextField } from './app_alert_text_field';
import styles from './delete_wallet_confirm_dialog.module.css';

export interface DeletedWallet {
  readonly name: string;
  /** How many decoy wallets go with it. */
  readonly decoyCount: number;
  /** Whether it still recovers its history. */
  readonly recovering: boolean;
}

interface DeleteWalletConfirmDialogProps extends DeletedWallet {
  /**
   * Gets true from the button or Enter once the word matches, false from cancel. A route closed in
   * another way doesn't call it.
   */
  readonly onClosed: (isConfirmed: boolean) => void;
}

/** Only the typed word, exactly as it is asked for, lets the user confirm. */
export function DeleteWalletConfirmDialog({
  name,
  decoyCount,
  recovering,
  onClosed,
}: DeleteWalletConfirmDialogProps) {
  // Lives as long as the dialog is mounted, so a newly opened one starts empty and disabled.
  const [word, setWord] = useState('');
  // Undefined does both jobs: AppAlert disables the button and the field's optional onSubmitted
  // call is skipped. With the word "delete", typing "delete " gives undefined again, because
  // nothing is trimmed or lowercased. Keep one value for both paths, or Enter could confirm what
  // the button refuses.
  const confirm = word === DeleteWalletMessages.word ? () => onClosed(true) : undefined;
  return (
    <AppAlert
      title={DeleteWalletMessages.title}
      subject={name}
      message={DeleteWalletMessages.body}
      content={
        <div className={styles.content}>
          {recovering && (
            <p className={styles.note} data-key="delete_wallet_recovering_note">
              {DeleteWalletMessages.recoveringNote}
            </p>
          )}
          {decoyCount > 0 && (
            <p className={styles.note} data-key="delete_wallet_decoys_note">
              {DeleteWalletMessages.lastWalletDecoysNote(decoyCount)}
            </p>
          )}
          <div className={styles.typing}>
            <p className={styles.instruction}>{DeleteWalletMessages.instruction}</p>
            <AppAlertTextField
              value={word}
              hint={DeleteWalletMessages.word}
              semanticLabel={DeleteWalletMessages.instruction}
              autofocus
              autocorrect={false}
              enableSuggestions={false}
              viewKey="delete_wallet_confirm_field"
              onChanged={setWord}
              onSubmitted={confirm}
            />
          </div>
        </div>
      }
      actions={[
        { label: AlertMessages.cancel, style: 'neutral', onPressed: () => onClosed(false) },
        {
          label: DeleteWalletMessages.confirm,
          style: 'destructive',
          viewKey: 'delete_wallet_confirm',
          onPressed: confirm,
        },
      ]}
    />
  );
}
