/*
 * Shows the settings view in the gallery with sample data and without a bloc. On loading, the
 * module registers fakes for what the view's parts take from the locator, then the component
 * builds a loaded state for the coin it is given. The actions do nothing, so tapping a row leads
 * nowhere.
 */
import { CoinType } from '#/core/coins/coin_type';
import { HapticsController, hapticsControllerToken } from '#/core/feedback/haptics_controller';
import { settings } from '#/core/preferences/settings';
import { preferencesToken } from '#/core/profile/profile_preferences';
import { StorageLosses, storageLossesToken } from '#/core/storage/storage_losses';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { FakeChannels } from '#/platform/channels/fake_channels';
import { FakeClock } from '#/platform/clock/fake_clock';
import { FakeHaptics } from '#/platform/haptics/fake_haptics';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { sl } from '#/toolkit/locator';
import { SettingsState } from './settings_state';
import { SettingsView } from './settings_view';

// Registers only if nobody has done so before. The preferences stand for all three entries, so
// whoever registers them must bring the other two as well.
if (!sl.isRegistered(preferencesToken)) {
  const preferences = new FakePreferences();
  const device = { channels: new FakeChannels(), haptics: new FakeHaptics(), clock: new FakeClock() };
  sl.registerSingleton(preferencesToken, preferences);
  sl.registerSingleton(storageLossesToken, new StorageLosses());
  sl.registerSingleton(hapticsControllerToken, new HapticsController(preferences, device));
  // Stored before the view mounts, since the version footer looks at the preview once, at its
  // start; the region section then shows without seven taps.
  void settings.previewsUk.write(preferences, true);
  for (const coin of CoinType.values) {
    void settings.hidesDust.of(coin).write(preferences, false);
  }
}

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
  openSeed: nothing,
  openSharedNotes: nothing,
  rescan: nothing,
  deleteWallet: nothing,
  openLegal: nothing,
};

/** With all that a build can have. */
export default function Settings({ coin }: GalleryPageProps) {
  // Builds on the initial state, so fields not named here keep their defaults, such as shared
  // notes being off. The long name shows how the header copes with more than fits on a line.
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
    duressOn: true,
  });
  return (
    <SettingsView
      state={state}
      app={{ version: '1.0.0', buildNumber: '1' }}
      actions={actions}
      onBack={nothing}
    />
  );
}
