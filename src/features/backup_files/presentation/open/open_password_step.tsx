/*
 * Asks for the password of the chosen file and shows how the last attempt went. The typed text and
 * whether it is hidden live here, while step, error and creation date come in through the state.
 * Each change of the text is also reported as an edit, so that the owner of the state can clear an
 * old error.
 */
import { useState } from 'react';
import { KeepsText } from '#/design_system/controls/keeps_text';
import { formatDate } from '#/design_system/figures/activity_time';
import { BackupMessages } from '#/l10n/backup_messages';
import { BackupPasswordField } from '../backup_password_field';
import { PasswordFrame } from '../password_frame';
import type { OpenBackupFileState } from './open_backup_file_state';

interface OpenPasswordStepProps {
  readonly state: OpenBackupFileState;
  readonly onEdited: () => void;
  readonly onOpen: (password: string) => void;
  readonly onBack: () => void;
}

/** What is typed goes with the step, as soon as the file is open. */
export function OpenPasswordStep({ state, onEdited, onOpen, onBack }: OpenPasswordStepProps) {
  const { createdAtMs, error, step } = state;
  // The page shows this component for both 'password' and 'opening', so the text is still there
  // after a failed attempt.
  const [password, setPassword] = useState('');
  const [isHidden, setHidden] = useState(true);
  const isOpening = step === 'opening';
  // Shown in one of two places: 'wrongPassword' at the field, any other error in the frame above
  // the button.
  const text = error && BackupMessages.openErrors[error];
  // Both the button and the keyboard's submit key end here. An empty password is passed on as
  // well, and the cubit ignores it.
  const open = () => {
    if (!isOpening) {
      onOpen(password);
    }
  };
  return (
    <KeepsText isFilled={password !== ''}>
      <PasswordFrame
        title={BackupMessages.enterPassword}
        subtitle={
          createdAtMs === null
            ? undefined
            : BackupMessages.backupOpenCreated(formatDate(new Date(createdAtMs)))
        }
        onBack={isOpening ? undefined : onBack}
        error={error === 'wrongPassword' ? null : text}
        errorKey="backup_open_error"
        action={BackupMessages.continue}
        actionKey="backup_open"
        isBusy={isOpening}
        onAction={open}
      >
        <BackupPasswordField
          label={BackupMessages.password}
          value={password}
          isHidden={isHidden}
          disabled={isOpening}
          error={error === 'wrongPassword' ? text : null}
          takesFocus
          enterKeyHint="done"
          viewKey="backup_open_password"
          onChanged={(value) => {
            setPassword(value);
            onEdited();
          }}
          onSubmitted={open}
          onToggled={() => setHidden(!isHidden)}
        />
      </PasswordFrame>
    </KeepsText>
  );
}
