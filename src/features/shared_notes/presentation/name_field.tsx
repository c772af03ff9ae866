import { useState } from 'react';
import { longestAuthor } from '#/core/shared_notes/sanitize_author';
import { TextField } from '#/design_system/controls/text_field';
import { SharedNotesMessages } from '#/l10n/shared_notes_messages';

interface NameFieldProps {
  /** The name as it will be shown to others. */
  readonly author: string;
  readonly disabled: boolean;
  readonly onChanged: (text: string) => void;
}

export function NameField({ author, disabled, onChanged }: NameFieldProps) {
  const [typed, setTyped] = useState(author);
  // A space at the end belongs to no name, but more may follow it.
  const isAuthor = author !== '' && typed.trimEnd() === author;
  return (
    <TextField
      label={SharedNotesMessages.displayName}
      hint={SharedNotesMessages.nameHint}
      help={SharedNotesMessages.nameHelp}
      value={isAuthor ? typed : author}
      maxLength={longestAuthor}
      dir="auto"
      disabled={disabled}
      enterKeyHint="done"
      viewKey="shared_notes_name_field"
      onChange={({ target }) => {
        setTyped(target.value);
        onChanged(target.value);
      }}
    />
  );
}
