/*
 * Draws the toggle for sharing, the field for the name and, below them, the message for an error.
 * It keeps no state: what is shown comes from the given state, and each input is handed up through
 * a callback.
 */
import { takeFocus } from '#/design_system/controls/take_focus';
import { NotesIcon } from '#/design_system/icons/icons';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { SettingsToggleRow } from '#/design_system/surfaces/settings_toggle_row';
import { tileColors } from '#/design_system/surfaces/tile_colors';
import { ZareriScaffold } from '#/design_system/surfaces/zareri_scaffold';
import { SharedNotesMessages } from '#/l10n/shared_notes_messages';
import { NameField } from './name_field';
import styles from './shared_notes_form.module.css';
import type { SharedNotesSettingsState } from './shared_notes_settings_state';

interface SharedNotesFormProps {
  readonly state: SharedNotesSettingsState;
  readonly onToggled: (isOn: boolean) => void;
  readonly onAuthorChanged: (text: string) => void;
  readonly onBack?: () => void;
  /** The toggle was pressed, and what it led to is over: its new state is said. */
  readonly isBack?: boolean;
}

export function SharedNotesForm({
  state,
  onToggled,
  onAuthorChanged,
  onBack,
  isBack = false,
}: SharedNotesFormProps) {
  // While busy, the toggle has no handler and the field is disabled, so nothing can be changed
  // during a check or while sharing is switched on. Focus waits for the end of that too: after a
  // correct PIN the form appears with 'working' and no toggleRef, and with 'ready' takeFocus is
  // passed, when the toggle already has its new value.
  const { author, enabled, error, isBusy } = state;
  return (
    <ZareriScaffold title={SharedNotesMessages.title} onBack={onBack}>
      <div className={styles.page}>
        <p className={styles.explanation}>{SharedNotesMessages.explanation}</p>
        <SettingsSection>
          <SettingsToggleRow
            icon={NotesIcon}
            iconBackground={tileColors.teal}
            title={SharedNotesMessages.share}
            value={enabled}
            viewKey="shared_notes_toggle"
            toggleRef={isBack && !isBusy ? takeFocus : undefined}
            onChanged={isBusy ? undefined : onToggled}
          />
          <div className={styles.name}>
            <NameField author={author} disabled={isBusy} onChanged={onAuthorChanged} />
          </div>
        </SettingsSection>
        {error !== null && (
          <p className={styles.error} role="alert" data-key="shared_notes_error">
            {SharedNotesMessages.errors[error]}
          </p>
        )}
      </div>
    </ZareriScaffold>
  );
}
