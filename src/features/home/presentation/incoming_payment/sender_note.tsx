/*
 * Shows the sender's note in a card with a caption that tells whose words they are. The text
 * direction follows the note itself, so a right-to-left note reads correctly in a left-to-right
 * app.
 */
import { MessageIcon } from '#/design_system/icons/icons';
import { IncomingPaymentMessages } from '#/l10n/incoming_payment_messages';
import styles from './sender_note.module.css';

/** What the sender wrote. */
export function SenderNote({ note }: { note: string }) {
  return (
    <div className={styles.card} data-key="incoming_payment_note">
      <span className={styles.icon}>
        <MessageIcon size={18} />
      </span>
      <div className={styles.texts}>
        <p className={styles.note} dir="auto">
          {note}
        </p>
        <p className={styles.caption}>{IncomingPaymentMessages.noteCaption}</p>
      </div>
    </div>
  );
}
