/*
 * Draws a text field for a note with a cancel and a save button below it. The text lives with the
 * caller: what is typed goes out through onChange and comes back as text, which drives the
 * counter, the scrolling and what Escape does. While isSaving holds, the field and both buttons
 * are disabled, and a progress circle replaces the save label.
 */
import { type KeyboardEvent, useEffect, useRef } from 'react';
import { KeepsText } from '#/design_system/controls/keeps_text';
import { TextArea } from '#/design_system/controls/text_area';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { HistoryMessages } from '#/l10n/history_messages';
import styles from './note_editor.module.css';

interface NoteEditorProps {
  readonly text: string;
  readonly hint: string;
  readonly isSaving: boolean;
  readonly onChange: (text: string) => void;
  readonly onCancel: () => void;
  readonly onSave: () => void;
}

/**
 * The counter goes by text.length, which counts UTF-16 units, so many an emoji uses up 2 of the
 * 200.
 */
const longestNote = 200;

export function NoteEditor({ text, hint, isSaving, onChange, onCancel, onSave }: NoteEditorProps) {
  const editor = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the field grows with its text, and moves the buttons on.
  useEffect(() => {
    // 'nearest' scrolls no further than needed, and not at all when the editor is in full view. It
    // runs after the first render too.
    void editor.current?.scrollIntoView({ block: 'nearest' });
  }, [text]);
  const leaveOnEscape = (event: KeyboardEvent) => {
    // What is being written stays: it ends the writing alone then, as everywhere.
    const isWriting = text !== '' && event.target instanceof HTMLTextAreaElement;
    // With 'Rent' in the focused field, Escape passes through here untouched; with an empty field,
    // or with the focus on a button, it cancels. While an input method composes, the key is left
    // to that.
    if (event.key === 'Escape' && !isWriting && !event.nativeEvent.isComposing) {
      event.preventDefault(); // Otherwise it would leave the page.
      // During a save the key is still swallowed, so that neither the editor nor the page goes
      // away under it.
      if (!isSaving) {
        onCancel();
      }
    }
  };
  return (
    <KeepsText isFilled={text !== ''}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: Its field and buttons take the keys. */}
      <div ref={editor} className={styles.editor} onKeyDown={leaveOnEscape}>
        <TextArea
          fewestLines={2}
          mostLines={4}
          hint={hint}
          help={`${text.length}/${longestNote}`}
          value={text}
          maxLength={longestNote}
          dir="auto"
          disabled={isSaving}
          autoFocus
          viewKey="tx_note_field"
          onChange={({ target }) => onChange(target.value)}
        />
        <div className={styles.actions}>
          <button type="button" className="text-button" disabled={isSaving} data-ripple onClick={onCancel}>
            {HistoryMessages.cancelNote}
          </button>
          <button
            type="button"
            className={styles.save}
            disabled={isSaving}
            data-key="tx_note_save"
            data-ripple
            onClick={onSave}
          >
            {isSaving ? <ProgressCircle size={18} thickness={2} /> : HistoryMessages.saveNote}
          </button>
        </div>
      </div>
    </KeepsText>
  );
}
