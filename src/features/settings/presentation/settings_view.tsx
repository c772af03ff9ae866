/*
 * Lays out the settings page from a state and a set of actions, holding no state of its own. The
 * sections appear in the order written here, with the backup reminder above them only while the
 * state asks for it. Taps go back out through the actions, so the gallery can draw the same view
 * with actions that do nothing.
 */
import { glideChildren } from '#/design_system/layout/glide_children';
import { ZareriScaffold } from '#/design_system/surfaces/zareri_scaffold';
import { SettingsMessages } from '#/l10n/settings_messages';
import type { PackageInfo } from '#/platform/package_info/package_info';
import { BackupReminderCard } from './backup_reminder_card';
import { GeneralSection } from './general_section';
import { LegalSection } from './legal_section';
import { SecuritySection } from './security_section';
import type { SettingsActions } from './settings_actions';
import type { SettingsState } from './settings_state';
import styles from './settings_view.module.css';
import { VersionFooter } from './version_footer';
import { WalletHeader } from './wallet_header';
import { WalletSection } from './wallet_section';

interface SettingsViewProps {
  readonly state: SettingsState;
  readonly app: Pick<PackageInfo, 'version' | 'buildNumber'>;
  readonly actions: SettingsActions;
  /**
   * Left undefined when there is no page to go back to.
   */
  readonly onBack?: () => void;
}

/**
 * `glideChildren` is passed as the ref itself and not wrapped in a new function, because React
 * would detach and attach a ref that changes with each render.
 */
export function SettingsView({ state, app, actions, onBack }: SettingsViewProps) {
  return (
    <ZareriScaffold title={SettingsMessages.settings} onBack={onBack}>
      <div ref={glideChildren} className={styles.page}>
        {state.showBackupReminder && (
          <BackupReminderCard onTap={actions.openBackupReminder} onDismiss={actions.dismissBackupReminder} />
        )}
        <WalletHeader name={state.walletName} onEdit={actions.renameWallet} />
        <SecuritySection state={state} actions={actions} />
        <GeneralSection coin={state.activeCoin} actions={actions} />
        <WalletSection state={state} actions={actions} />
        <LegalSection onOpen={actions.openLegal} />
        <VersionFooter app={app} />
      </div>
    </ZareriScaffold>
  );
}
