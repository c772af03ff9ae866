/*
 * Lays out the settings page from one state object: a spinner while loading, then the account, the
 * switch, the actions, the wallets and the notes. It holds no state of its own, and each tap goes
 * out through the actions it was given. What appears depends mostly on whether the backup is
 * enabled, whether it is supported, and whether an earlier restore was interrupted.
 */
import type { Ref } from 'react';
import { providerName } from '#/core/backup/transport/provider_name';
import { CloudDownloadIcon, CloudUploadIcon, DeleteIcon, VerifiedIcon } from '#/design_system/icons/icons';
import { StepNote } from '#/design_system/steps/step_note';
import { SettingsRow } from '#/design_system/surfaces/settings_row';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { tileColors } from '#/design_system/surfaces/tile_colors';
import { ZareriScaffold } from '#/design_system/surfaces/zareri_scaffold';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { ResumeRestoreBanner } from '#/features/onboarding/presentation/resume_restore_banner';
import { CloudBackupMessages } from '#/l10n/cloud_backup_messages';
import { CloudRestoreMessages } from '#/l10n/cloud_restore_messages';
import { AccountCard } from './account_card';
import type { CloudBackupActions } from './cloud_backup_actions';
import type { CloudBackupSettingsState } from './cloud_backup_settings_state';
import { Disclosures } from './disclosures';
import { LocalWallets } from './local_wallets';
import { RemoteWallets } from './remote_wallets';
import styles from './settings_step.module.css';
import { SwitchCard } from './switch_card';

/**
 * `now` comes from outside so that this component needn't run a clock, and `head` lets the view
 * scroll to the top of the list.
 */
interface SettingsStepProps {
  readonly state: CloudBackupSettingsState;
  readonly actions: CloudBackupActions;
  readonly now: Date;
  /** The head of the list. */
  readonly head?: Ref<HTMLDivElement>;
}

/**
 * The ref sits on the loaded page only, so while the status is 'loading' the head is null and
 * whoever scrolls to it must allow for that.
 */
export function SettingsStep({ state, actions, now, head }: SettingsStepProps) {
  return (
    <ZareriScaffold title={CloudBackupMessages.title} onBack={actions.back}>
      {state.status === 'loading' ? (
        <div className={styles.loading}>
          <ProgressCircle />
        </div>
      ) : (
        <div className={styles.page} ref={head}>
          <Sections state={state} actions={actions} now={now} />
        </div>
      )}
    </ZareriScaffold>
  );
}

/**
 * A component of its own, so that nothing in it is evaluated while the page is still loading.
 */
function Sections({ state, actions, now }: SettingsStepProps) {
  // `supported` matters mainly when the backup is off: an enabled one keeps its actions either
  // way, while the restore entry always needs it.
  const { accountLabel, accountLinked, backup, interruptedRestore, isBusy, supported } = state;
  const provider = providerName(state.provider);
  // With an interrupted restore the banner takes the place of the restore row, and both open the
  // same page, so it is never offered twice. The first action section is drawn only if it will
  // have a row: backup off, supported and an interrupted restore gives no section, while the same
  // without the interruption gives just the restore row. During work the two action sections
  // become `inert`, which keeps their rows in sight but blocks taps and focus. The banner lies
  // outside them and so drops its handler itself.
  return (
    <>
      <StepNote text={CloudBackupMessages.cloudBackupExplainer(provider)} viewKey="cloud_backup_explainer" />
      {accountLinked && <AccountCard label={accountLabel} provider={provider} />}
      {interruptedRestore && (
        <ResumeRestoreBanner
          provider={state.provider}
          detail={CloudRestoreMessages.cloudRestoreResumeCount(
            interruptedRestore.restored,
            interruptedRestore.total,
          )}
          viewKey="cloud_backup_interrupted_restore"
          onTap={isBusy ? undefined : actions.openRestore}
        />
      )}
      <SwitchCard state={state} provider={provider} now={now} onToggled={actions.toggle} />
      {(backup.enabled || (supported && !interruptedRestore)) && (
        <div className={styles.actions} inert={isBusy}>
          <SettingsSection>
            {backup.enabled && (
              <SettingsRow
                icon={CloudUploadIcon}
                iconBackground={tileColors.blue}
                title={CloudBackupMessages.backUpNow}
                viewKey="cloud_backup_back_up_now"
                onTap={actions.backUpNow}
              />
            )}
            {backup.enabled && (
              <SettingsRow
                icon={VerifiedIcon}
                iconBackground={tileColors.green}
                title={CloudBackupMessages.check}
                viewKey="cloud_backup_check"
                onTap={actions.check}
              />
            )}
            {supported && !interruptedRestore && (
              <SettingsRow
                icon={CloudDownloadIcon}
                iconBackground={tileColors.violet}
                title={CloudRestoreMessages.cloudRestoreEntry(provider)}
                viewKey="cloud_backup_restore"
                onTap={actions.openRestore}
              />
            )}
          </SettingsSection>
        </div>
      )}
      {backup.enabled && <Wallets state={state} provider={provider} actions={actions} />}
      <Disclosures provider={provider} />
      {backup.enabled && (
        <div className={styles.actions} inert={isBusy}>
          <SettingsSection>
            <SettingsRow
              icon={DeleteIcon}
              iconBackground={tileColors.red}
              iconColor="var(--error)"
              title={CloudBackupMessages.cloudBackupErase(provider)}
              titleColor="var(--error)"
              viewKey="cloud_backup_erase"
              onTap={actions.erase}
            />
          </SettingsSection>
        </div>
      )}
    </>
  );
}

/**
 * `provider` is the name as shown to the user, already looked up by `Sections`, not the identifier
 * kept in the state.
 */
interface WalletsProps extends Pick<SettingsStepProps, 'state' | 'actions'> {
  readonly provider: string;
}

/**
 * Mounted only while the backup is enabled, so an error or spinner about the remote list doesn't
 * show when it is off.
 */
function Wallets({ state, provider, actions }: WalletsProps) {
  const { backup, isBusy } = state;
  // Whatever is neither published nor skipped counts as missing, so a state added later would be
  // listed here by default. With one wallet published, one deferred and one failed, the last two
  // are shown.
  const missing = backup.wallets.filter(({ coverage }) => !['published', 'skipped'].includes(coverage.state));
  // Chosen by the user's own removal and not by the coverage state, because these are the wallets
  // that can be added back.
  const removed = backup.wallets.filter(({ isRemovedByUser }) => isRemovedByUser);
  // The missing wallets get no `onMore`, so their rows have no menu, while the removed ones get
  // `addBack`. Each local section is left out when its list is empty, but the remote one always
  // stays, as it has its own notes for loading and emptiness.
  return (
    <>
      <RemoteWallets state={state} provider={provider} onMore={actions.manageBackedUp} />
      {missing.length > 0 && (
        <LocalWallets title={CloudBackupMessages.notInBackup} wallets={missing} isBusy={isBusy} />
      )}
      {removed.length > 0 && (
        <div className={styles.removed}>
          <LocalWallets
            title={CloudBackupMessages.removedFromBackup}
            wallets={removed}
            isBusy={isBusy}
            onMore={actions.addBack}
          />
          <StepNote text={CloudBackupMessages.removedNote} tone="dim" />
        </div>
      )}
    </>
  );
}
