import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { SettingsState } from './settings_state';
import { SettingsView } from './settings_view';

const nothing = () => {};
const actions = {
  openBackupReminder: nothing,
  dismissBackupReminder: nothing,
  renameWallet: nothing,
  openSecurity: nothing,
  openBackupManager: nothing,
  openDuress: nothing,
  openContacts: nothing,
  openNodes: nothing,
  openAliases: nothing,
  openConnectedSites: nothing,
  setHaptics: nothing,
  openSeed: nothing,
  openSharedNotes: nothing,
  setSpamFilter: nothing,
  setHideDust: nothing,
  rescan: nothing,
  deleteWallet: nothing,
  openLegal: nothing,
  setUkPreview: nothing,
};

/** With all that a build can have. */
export default function Settings({ coin }: GalleryPageProps) {
  const state = SettingsState.initial.copyWith({
    status: 'loaded',
    activeCoin: coin,
    activeWalletId: 'sample',
    walletName: `${coin.displayName} for everything that we save for the house by the sea`,
    biometricEnabled: true,
    showBackupReminder: true,
    cloudBackupAvailable: true,
    cloudBackup: 'needsAttention',
    duressAvailable: true,
    hideDustEnabled: false,
  });
  return (
    <SettingsView
      state={state}
      haptics
      app={{ version: '1.0.0', buildNumber: '1' }}
      ukPreview
      actions={actions}
      onBack={nothing}
    />
  );
}
