import { IconButton } from '#/design_system/controls/icon_button';
import { TextField } from '#/design_system/controls/text_field';
import { unlearnedText } from '#/design_system/controls/unlearned_text';
import { EyeIcon, EyeOffIcon } from '#/design_system/icons/icons';
import { BackupMessages } from '#/l10n/backup_messages';

interface BackupPasswordFieldProps {
  readonly label: string;
  readonly value: string;
  readonly isHidden: boolean;
  readonly disabled: boolean;
  readonly error: string | null;
  /** The keyboard comes with the page. */
  readonly takesFocus?: boolean;
  readonly onChanged: (value: string) => void;
  /** The key at the end of the keyboard. */
  readonly onSubmitted: () => void;
  readonly enterKeyHint: 'next' | 'done';
  /** Left out: the field has no eye. */
  readonly onToggled?: () => void;
  readonly viewKey: string;
}

/** Takes the password of a backup file, which no service of the browser may learn. */
export function BackupPasswordField({
  label,
  value,
  isHidden,
  disabled,
  error,
  takesFocus,
  onChanged,
  onSubmitted,
  enterKeyHint,
  onToggled,
  viewKey,
}: BackupPasswordFieldProps) {
  return (
    <TextField
      {...unlearnedText}
      // Browsers offer to keep the text of any hidden field that is not said to take a one-time code.
      autoComplete="one-time-code"
      type={isHidden ? 'password' : 'text'}
      label={label}
      error={error}
      viewKey={viewKey}
      disabled={disabled}
      data-takes-focus={takesFocus}
      enterKeyHint={enterKeyHint}
      value={value}
      onChange={({ target }) => onChanged(target.value)}
      onKeyDown={({ key, nativeEvent }) => {
        if (key === 'Enter' && !nativeEvent.isComposing) {
          onSubmitted();
        }
      }}
      trailing={
        onToggled && (
          <IconButton
            label={isHidden ? BackupMessages.showPassword : BackupMessages.hidePassword}
            icon={isHidden ? EyeIcon : EyeOffIcon}
            size={20}
            viewKey={`${viewKey}_toggle`}
            onPressed={disabled ? undefined : onToggled}
          />
        )
      }
    />
  );
}
