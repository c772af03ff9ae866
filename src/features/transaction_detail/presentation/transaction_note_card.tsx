/*
 * Switches one card between three faces: the editor while there is a draft, the stored note with
 * its buttons, or an offer to add one. The note and the saving flag come from the bloc, while the
 * draft, the last deleted note and the focus hint live here. A save or delete goes out as an
 * event, and a listener waits for the state in which the saving ends before it closes the editor
 * or reports a failure. Notes of co-holders stand below whichever face is shown.
 */
import { useRef, useState } from 'react';
import { AddIcon, DeleteIcon, EditIcon, RestoreIcon } from '#/design_system/icons/icons';
import { GlassCard } from '#/design_system/surfaces/glass_card';
import { HistoryMessages } from '#/l10n/history_messages';
import { KitMessages } from '#/l10n/kit_messages';
import { useSnackBar } from '#/toolkit/overlays/use_snack_bar';
import { useBlocListener } from '#/toolkit/use_bloc_listener';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { CoHolderNotes } from './co_holder_notes';
import { NoteAction } from './note_action';
import { NoteEditor } from './note_editor';
import type { TransactionDetailBloc } from './transaction_detail_bloc';
import { TransactionDetailNoteCleared, TransactionDetailNoteSaved } from './transaction_detail_event';
import styles from './transaction_note_card.module.css';

/** Shows the user's note about the transaction, and lets them write, change and delete it. */
export function TransactionNoteCard({ bloc }: { bloc: TransactionDetailBloc }) {
  const { note, hasNote, isSavingNote, coHolderNotes, sharedNotesEnabled } = useBlocState(
    bloc,
    (state) => state,
  );
  /** Null while nobody edits. */
  const [draft, setDraft] = useState<string | null>(null);
  // Stays true from the first edit or delete on. It tells a button that it has replaced what the
  // user was working in and should take the focus. When the page opens it is false, as nothing has
  // been replaced yet.
  const [wasEdited, setWasEdited] = useState(false);
  /** What can be brought back as long as there is no other note. */
  const [deleted, setDeleted] = useState('');
  const showSnackBar = useSnackBar();
  // A ref, because the listener needs the value of this moment and a change of it has nothing to
  // render.
  const isAwaitingResult = useRef(false);

  // An empty text opens the editor too, since only a null draft closes it.
  const edit = (text: string) => {
    setWasEdited(true);
    setDraft(text);
  };
  const send = (event: TransactionDetailNoteSaved | TransactionDetailNoteCleared) => {
    // Set before the event goes out, so that the listener can't meet the end of the saving without
    // it.
    isAwaitingResult.current = true;
    bloc.add(event);
  };
  useBlocListener(bloc, (state, previous) => {
    // Only the step from saving to not saving counts, and only for a write that this card sent.
    // The end of one begun elsewhere must neither close the editor nor show a message.
    if (!isAwaitingResult.current || !previous.isSavingNote || state.isSavingNote) {
      return;
    }
    isAwaitingResult.current = false;
    // A failure leaves the draft and the deleted note untouched, so the same text can be sent
    // again.
    if (state.failure) {
      showSnackBar(HistoryMessages.noteNotSaved);
    } else {
      setDraft(null);
      // Once 'for Ann' is saved, state.note is set and there is nothing to undo. Once it is
      // deleted, state.note is empty and previous.note, 'for Ann', is kept. If there was no note
      // before either, the last one stays.
      setDeleted((last) => (state.note ? '' : previous.note || last));
    }
  });
  const title = sharedNotesEnabled ? HistoryMessages.yourNote : HistoryMessages.privateNote;
  return (
    <section aria-label={title}>
      <GlassCard>
        <h2 className={styles.title}>{title}</h2>
        {draft !== null ? (
          <NoteEditor
            text={draft}
            hint={sharedNotesEnabled ? HistoryMessages.sharedNoteHint : HistoryMessages.privateNoteHint}
            isSaving={isSavingNote}
            onChange={setDraft}
            onCancel={() => setDraft(null)}
            onSave={() => send(new TransactionDetailNoteSaved({ note: draft }))}
          />
        ) : hasNote ? (
          <>
            <p className={styles.note} dir="auto" data-key="tx_note">
              {note}
            </p>
            <div className={styles.actions}>
              <NoteAction
                icon={EditIcon}
                label={HistoryMessages.editNote}
                disabled={isSavingNote}
                viewKey="tx_note_edit"
                isSuccessor={wasEdited}
                onTap={() => edit(note ?? '')}
              />
              <NoteAction
                icon={DeleteIcon}
                label={HistoryMessages.deleteNote}
                disabled={isSavingNote}
                isDangerous
                viewKey="tx_note_delete"
                onTap={() => {
                  // The button that was tapped vanishes with the note, so the one to add a note
                  // has to take the focus.
                  setWasEdited(true);
                  send(new TransactionDetailNoteCleared());
                }}
              />
            </div>
          </>
        ) : (
          <>
            <p className={styles.empty}>{HistoryMessages.noNote}</p>
            <div className={styles.actions}>
              <NoteAction
                key="add" // Not the button to edit, which has lost the keys: this one takes them.
                icon={AddIcon}
                label={HistoryMessages.addNote}
                disabled={isSavingNote}
                viewKey="tx_note_add"
                isSuccessor={wasEdited}
                onTap={() => edit('')}
              />
              {deleted !== '' && (
                <div className={styles.undo}>
                  <NoteAction
                    icon={RestoreIcon}
                    label={KitMessages.undo}
                    disabled={isSavingNote}
                    viewKey="tx_note_undo"
                    onTap={() => send(new TransactionDetailNoteSaved({ note: deleted }))}
                  />
                </div>
              )}
            </div>
          </>
        )}
        {coHolderNotes.length > 0 && <CoHolderNotes notes={coHolderNotes} />}
      </GlassCard>
    </section>
  );
}
