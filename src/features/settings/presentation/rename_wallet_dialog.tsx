/*
 * Asks for a new wallet name in a dialog and gives it back as a promise. The dialog holds the text
 * while it is edited, and the route carries the result: saving closes it with the trimmed name,
 * cancelling closes it without a value.
 */
import { useState } from 'react';
import { AppAlert } from '#/design_system/alerts/app_alert';
import { AppAlertTextField } from '#/design_system/alerts/app_alert_text_field';
import { showAppAlert } from '#/design_system/alerts/show_app_alert';
import { KeepsText } from '#/design_system/controls/keeps_text';
import { SettingsMessages } from '#/l10n/settings_messages';
import type { Router } from '#/toolkit/navigation/router';

interface RenameWalletDialogProps {
  readonly name: string;
  readonly onCancel: () => void;
  /** Gets the name without spaces around it, never an empty one. */
  readonly onSave: (name: string) => void;
}

export function RenameWalletDialog({ name, onCancel, onSave }: RenameWalletDialogProps) {
  // The current name is just the starting text. A later change of the prop doesn't replace what
  // was typed.
  const [text, setText] = useState(name);
  const trimmed = text.trim();
  // ' Holidays ' is saved as 'Holidays', while '   ' leaves save undefined, so neither the button
  // nor submitting the field has anything to call. An unchanged name can be saved.
  const save = trimmed === '' ? undefined : () => onSave(trimmed);
  // The raw text is compared here, not the trimmed one, so an added space already counts as input.
  return (
    <KeepsText isFilled={text !== name}>
      <AppAlert
        title={SettingsMessages.renameTitle}
        content={
          <AppAlertTextField
            value={text}
            hint={SettingsMessages.renameHint}
            semanticLabel={SettingsMessages.renameHint}
            autofocus
            viewKey="settings_wallet_name_field"
            onChanged={setText}
            onSubmitted={save}
          />
        }
        actions={[
          { label: SettingsMessages.cancel, style: 'neutral', onPressed: onCancel },
          {
            label: SettingsMessages.save,
            style: 'preferred',
            viewKey: 'settings_wallet_name_save',
            onPressed: save,
          },
        ]}
      />
    </KeepsText>
  );
}

/** The new name, or null. */
export function askForWalletName(router: Router, name: string): Promise<string | null> {
  return showAppAlert<string>(
    router,
    (route) => (
      <RenameWalletDialog
        name={name}
        onCancel={() => route.close()}
        onSave={(newName) => route.close(newName)}
      />
    ),
    { label: SettingsMessages.renameTitle },
  );
}
