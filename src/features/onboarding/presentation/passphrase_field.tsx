/*
 * Shows the passphrase of a restore as one text field with an eye button at its end. The text
 * belongs to the caller: each change goes out through onChanged just as typed, and comes back as
 * value. Only whether it is readable is kept here, and while disabled is set, neither the field
 * nor the eye reacts.
 */
import { useState } from 'react';
import { TextField } from '#/design_system/controls/text_field';
import { unlearnedText } from '#/design_system/controls/unlearned_text';
import { EyeIcon, EyeOffIcon } from '#/design_system/icons/icons';
import { AddWalletMessages } from '#/l10n/add_wallet_messages';

interface PassphraseFieldProps {
  readonly value: string;
  readonly disabled: boolean;
  readonly onChanged: (value: string) => void;
}

export function PassphraseField({ value, disabled, onChanged }: PassphraseFieldProps) {
  // Starts hidden whenever the field is mounted, so also after a way back from the PIN steps.
  const [isHidden, setHidden] = useState(true);
  // unlearnedText is spread first, so that an attribute given after it wins where both set the
  // same one.
  return (
    <TextField
      {...unlearnedText}
      // Browsers offer to keep the text of any hidden field that is not said to take a one-time code.
      autoComplete="one-time-code"
      type={isHidden ? 'password' : 'text'}
      label={AddWalletMessages.passphrase}
      help={AddWalletMessages.passphraseHelp}
      viewKey="restore_passphrase"
      disabled={disabled}
      value={value}
      onChange={({ target }) => onChanged(target.value)}
      trailing={
        <button
          type="button"
          className="icon-button"
          disabled={disabled}
          aria-label={isHidden ? AddWalletMessages.showPassphrase : AddWalletMessages.hidePassphrase}
          data-key="restore_passphrase_eye"
          data-ripple
          onClick={() => setHidden(!isHidden)}
        >
          {isHidden ? <EyeIcon size={20} /> : <EyeOffIcon size={20} />}
        </button>
      }
    />
  );
}
