/*
 * Draws the notes in the order given, each with its author or a general label where the name is
 * empty. An empty list still draws the divider and heading, so the caller decides whether to show
 * it.
 */
import type { CoHolderNote } from '#/core/shared_notes/co_holder_notes';
import { AccentDivider } from '#/design_system/surfaces/accent_divider';
import { HistoryMessages } from '#/l10n/history_messages';
import styles from './co_holder_notes.module.css';

/** What others who hold the wallet have noted about the transaction. */
export function CoHolderNotes({ notes }: { notes: readonly CoHolderNote[] }) {
  return (
    <section className={styles.notes} data-key="tx_detail_co_holder_notes">
      <AccentDivider />
      <h3 className={styles.heading}>{HistoryMessages.coHolderNotes}</h3>
      {notes.map(({ author, note, updatedAt }) => (
        <div key={`${updatedAt} ${author}`}>
          <p className={styles.author} dir="auto">
            {author || HistoryMessages.coHolder}
          </p>
          <p className={styles.note} dir="auto">
            {note}
          </p>
        </div>
      ))}
    </section>
  );
}
