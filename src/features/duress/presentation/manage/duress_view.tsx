/*
 * Lays out the duress page from a DuressManageState and passes each tap on to DuressActions. It
 * keeps no state: which sections and buttons appear follows from the status, the backup and the
 * work under way. While loading, or when there is nothing to manage, a progress circle takes the
 * place of the sections.
 */
import { ZareriCtaButton } from '#/design_system/controls/zareri_cta_button';
import { DeleteIcon, HelpIcon, PinIcon, PowerIcon } from '#/design_system/icons/icons';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { ZareriScaffold } from '#/design_system/surfaces/zareri_scaffold';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { DuressMessages } from '#/l10n/duress_messages';
import { DuressActionRow } from '../parts/duress_action_row';
import { BackupSection } from './backup_section';
import { BiometricBanner } from './biometric_banner';
import { DecoyList } from './decoy_list';
import { DecoyNotes } from './decoy_notes';
import type { DuressActions } from './duress_actions';
import type { DuressManageState } from './duress_manage_state';
import styles from './duress_view.module.css';
import { StatusCard } from './status_card';

interface DuressViewProps {
  /**
   * Status, backup and running work are read from this one value, so the sections shown together
   * belong to the same moment.
   */
  readonly state: DuressManageState;
  readonly actions: DuressActions;
}

/**
 * An empty state gets the circle too, not an empty page; the duress page closes its route in that
 * case. The back button belongs to the scaffold and is there either way.
 */
export function DuressView({ state, actions }: DuressViewProps) {
  return (
    <ZareriScaffold title={DuressMessages.duressMode} onBack={actions.back}>
      {state.loading || state.isEmpty ? (
        <div className={styles.loading}>
          <ProgressCircle />
        </div>
      ) : (
        <Sections state={state} actions={actions} />
      )}
    </ZareriScaffold>
  );
}

/**
 * Rendered once loading is over and there is something to manage. With 'none' it offers setting up
 * and no decoy list; with 'off' turning on, the list and deleting the decoys; with 'on' the list,
 * the notes, changing the PIN and turning off. Deleting all decoys is therefore offered after
 * turning off, not before.
 */
function Sections({ state, actions }: DuressViewProps) {
  // The backup is null when there is none or it could not be read, and its section is then left
  // out.
  const { status, biometricKind, backup, work } = state;
  // The biometric banner needs more than this: biometricsOn in the status and a kind other than
  // 'none'.
  const isOn = status.state === 'on';
  // Taken from the state, not from the length of the list, so 'off' counts as having decoys. It
  // decides whether the main button opens the setup as 'turnOn' or as 'create'.
  const hasDecoys = status.state !== 'none';
  // Restoring brings wallets into the list just as adding does, so both show the progress row
  // there. Other work, such as 'deleting', blocks the page without that row.
  const isCreating = work === 'addingDecoy' || work === 'restoringDecoys';
  // Inert takes clicks and focus from everything inside while a change runs, so no second one can
  // be started here. The scaffold lies outside, so going back still works.
  return (
    <div className={styles.page} inert={work !== null} data-creating={isCreating}>
      <StatusCard status={status} />
      {isOn && status.biometricsOn && biometricKind !== 'none' && (
        <BiometricBanner kind={biometricKind} onTurnOff={actions.turnOffBiometrics} />
      )}
      {!isOn && (
        <ZareriCtaButton
          label={hasDecoys ? DuressMessages.turnOn : DuressMessages.setUp}
          viewKey={hasDecoys ? 'duress_turn_on' : 'duress_set_up'}
          onPressed={() => actions.openSetup(hasDecoys ? 'turnOn' : 'create')}
        />
      )}
      {hasDecoys && (
        <div className={styles.decoys}>
          <DecoyList
            decoys={status.decoys}
            isCreating={isCreating}
            onOpen={actions.openDecoy}
            onAdd={actions.addDecoy}
          />
          {isOn && <DecoyNotes status={status} />}
        </div>
      )}
      {backup && (
        <BackupSection
          backup={backup}
          onSwitch={actions.switchBackup}
          onRestore={actions.restoreFromBackup}
        />
      )}
      <SettingsSection title={isOn ? DuressMessages.duressPin : undefined}>
        {isOn && (
          <DuressActionRow
            icon={PinIcon}
            title={DuressMessages.changePin}
            viewKey="duress_change_pin"
            onTap={() => actions.openSetup('changePin')}
          />
        )}
        <DuressActionRow
          icon={HelpIcon}
          title={DuressMessages.howTo}
          subtitle={DuressMessages.howToSubtitle}
          viewKey="duress_how_to"
          onTap={actions.showHowTo}
        />
      </SettingsSection>
      {hasDecoys && (
        <SettingsSection>
          {isOn ? (
            <DuressActionRow
              icon={PowerIcon}
              title={DuressMessages.turnOff}
              viewKey="duress_turn_off"
              onTap={actions.turnOff}
            />
          ) : (
            <DuressActionRow
              icon={DeleteIcon}
              title={DuressMessages.deleteDecoys}
              isDestructive
              viewKey="duress_delete_decoys"
              onTap={actions.deleteDecoys}
            />
          )}
        </SettingsSection>
      )}
    </div>
  );
}
