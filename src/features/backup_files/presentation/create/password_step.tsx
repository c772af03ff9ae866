/*
 * Holds both typed passwords in local state and hands them to `onSave` only when the user saves.
 * The cubit's error comes back through `state` and is shown at the field it concerns, or in the
 * frame if it concerns neither. Focus then moves to the wrong field. While the cubit is busy, the
 * fields are disabled and there is no way back.
 */
import { useEffect, useRef, useState } from 'react';
import { KeepsText } from '#/design_system/controls/keeps_text';
import { StepNote } from '#/design_system/steps/step_note';
import { BackupMessages } from '#/l10n/backup_messages';
import { BackupPasswordField } from '../backup_password_field';
import { PasswordFrame } from '../password_frame';
import type { CreateBackupFileError, CreateBackupFileState } from './create_backup_file_state';

interface PasswordStepProps {
  readonly state: CreateBackupFileState;
  readonly onEdited: () => void;
  readonly onSave: (password: string, confirmation: string) => void;
  readonly onBack: () => void;
}

/**
 * These two show at the first field and 'passwordMismatch' at the second. Others, such as
 * 'saveFailed', show in the frame.
 */
const ofPassword: readonly (CreateBackupFileError | null)[] = ['passwordTooShort', 'passwordTooLong'];

/** Takes a new password twice. It stays as it is while the file is made and saved. */
export function PasswordStep({ state, onEdited, onSave, onBack }: PasswordStepProps) {
  const { error, isBusy } = state;
  const [password, setPassword] = useState('');
  const [confirmation, setConfirmation] = useState('');
  const [isHidden, setHidden] = useState(true);
  const fields = useRef<HTMLDivElement>(null);
  const text = error && BackupMessages.errors[error];
  const isPasswordWrong = ofPassword.includes(error);
  const isConfirmationWrong = error === 'passwordMismatch';

  // Runs after the render that marks the wrong field, which a call made at the time of the error
  // would come too early for.
  useEffect(() => {
    if (error !== null) {
      focusWrongField(fields.current);
    }
  }, [error]);

  // Saving twice with the same fault leaves `error` unchanged, so the effect above doesn't run
  // again. A second 'passwordTooShort', for example, finds the first field still marked, and the
  // call after `onSave` moves the focus there.
  const save = () => {
    if (!isBusy) {
      onSave(password, confirmation);
      focusWrongField(fields.current); // What shows already isn't told anew.
    }
  };
  // Wraps a setter so that a change in either field also tells the cubit, which clears the error
  // and drops a file made with the former password.
  const edit = (set: (value: string) => void) => (value: string) => {
    set(value);
    onEdited();
  };
  // One toggle rules both fields: the second gets the same `isHidden`, but its own `onToggled` is
  // overridden with undefined.
  const common = { isHidden, disabled: isBusy, onToggled: () => setHidden(!isHidden) };
  return (
    <KeepsText isFilled={password !== '' || confirmation !== ''}>
      <PasswordFrame
        title={BackupMessages.setPassword}
        onBack={isBusy ? undefined : onBack}
        error={isPasswordWrong || isConfirmationWrong ? null : text}
        errorKey="backup_create_error"
        action={isBusy ? BackupMessages.creating : BackupMessages.saveFile}
        actionKey="backup_save"
        isBusy={isBusy}
        onAction={save}
      >
        <div ref={fields} style={{ display: 'contents' }}>
          <BackupPasswordField
            {...common}
            label={BackupMessages.password}
            value={password}
            error={isPasswordWrong ? text : null}
            takesFocus
            enterKeyHint="next"
            viewKey="backup_password"
            onChanged={edit(setPassword)}
            onSubmitted={() => fields.current?.querySelectorAll('input')[1]?.focus()}
          />
          <BackupPasswordField
            {...common}
            onToggled={undefined}
            label={BackupMessages.confirmPassword}
            value={confirmation}
            error={isConfirmationWrong ? text : null}
            enterKeyHint="done"
            viewKey="backup_password_confirm"
            onChanged={edit(setConfirmation)}
            onSubmitted={save}
          />
        </div>
        <StepNote text={BackupMessages.passwordNote} />
      </PasswordFrame>
    </KeepsText>
  );
}

/**
 * Relies on a field with an error carrying `aria-invalid=true`. Where none is marked, the focus
 * stays where it is.
 */
function focusWrongField(fields: HTMLElement | null): void {
  fields?.querySelector<HTMLElement>('[aria-invalid=true]')?.focus();
}
