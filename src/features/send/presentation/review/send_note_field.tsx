/*
 * Draws the note's text area, a switch for sending the note along on chain, and a caption on who
 * can read it. Edits and taps leave through `add`; the switch and the caption follow the state
 * that comes back, whereas the text area takes `note` just as its first value. Where
 * `usesMemoField` is set, the note is labelled private, the switch is gone and the caption doesn't
 * say that the note goes along.
 */
import { type KeyboardEvent, useId } from 'react';
import { endTyping } from '#/core/navigation/close_keyboard';
import { GradientToggle } from '#/design_system/controls/gradient_toggle';
import { TextArea } from '#/design_system/controls/text_area';
import { AccentFieldLabel } from '#/design_system/surfaces/accent_field_label';
import { SendMessages } from '#/l10n/send_messages';
import { SendNoteChanged, SendNoteShareChanged } from '../send_event';
import type { SendScreenProps } from '../send_screen_props';
import type { SendState } from '../send_state';
import styles from './send_note_field.module.css';

interface SendNoteFieldProps extends Pick<SendScreenProps, 'state' | 'add'> {
  /**
   * False disables the text area and takes the switch's handler away.
   */
  readonly isEnabled: boolean;
}

/**
 * The platform's `maxLength` counts UTF-16 units, so one emoji can use up two or more of the 200.
 */
const longestNote = 200;

/** A note about the payment, and who will read it. */
export function SendNoteField({ state, add, isEnabled }: SendNoteFieldProps) {
  const { destinationAcceptsComment, note, shareNoteOnChain, supportsOnChainComment, usesMemoField } = state;
  const labelId = useId();
  const isShareable = supportsOnChainComment && !usesMemoField;
  return (
    <div className={styles.field}>
      <span id={labelId}>
        <AccentFieldLabel text={usesMemoField ? SendMessages.privateNote : SendMessages.note} />
      </span>
      <TextArea
        fewestLines={1}
        mostLines={3}
        hint={SendMessages.noteHint}
        // Later states must not take back what somebody has typed since.
        defaultValue={note}
        maxLength={longestNote}
        disabled={!isEnabled}
        enterKeyHint="done"
        dir="auto"
        aria-labelledby={labelId}
        viewKey="send_review_note"
        onChange={({ target }) => add(new SendNoteChanged({ note: target.value }))}
        onKeyDown={endOnEnter}
      />
      {isShareable && (
        <div className={styles.share} data-accepted={destinationAcceptsComment}>
          {SendMessages.shareNote}
          <GradientToggle
            value={shareNoteOnChain && destinationAcceptsComment}
            onChanged={
              isEnabled && destinationAcceptsComment
                ? (isShared) => add(new SendNoteShareChanged({ isShared }))
                : undefined
            }
            semanticLabel={SendMessages.shareNote}
            viewKey="send_review_share_toggle"
          />
        </div>
      )}
      <p className={styles.caption} data-key="send_review_note_caption">
        {captionOf(state)}
      </p>
    </div>
  );
}

/** "Done" on the on-screen keyboard. */
function endOnEnter(event: KeyboardEvent<HTMLTextAreaElement>): void {
  // Shift+Enter still breaks the line. While an input method is composing, Enter accepts its
  // suggestion and mustn't end the typing halfway through a word.
  if (event.key === 'Enter' && !event.shiftKey && !event.nativeEvent.isComposing) {
    // Otherwise Enter would also put a line break into the note.
    event.preventDefault();
    endTyping();
  }
}

/**
 * The stored choice isn't enough: the destination must accept a comment too, and the memo field
 * must not be in use. With `shareNoteOnChain` true and `destinationAcceptsComment` false, the
 * answer depends on `sharedNotesEnabled` alone. If the note goes along on chain, that is told
 * first, even when it is also shared.
 */
function captionOf({
  destinationAcceptsComment,
  sharedNotesEnabled,
  shareNoteOnChain,
  usesMemoField,
}: SendState): string {
  if (shareNoteOnChain && destinationAcceptsComment && !usesMemoField) {
    return SendMessages.noteGoesAlong;
  }
  return sharedNotesEnabled ? SendMessages.noteIsShared : SendMessages.noteStaysHere;
}
