import { StoreRegion } from '#/config/store_region';
import { hapticsControllerToken } from '#/core/feedback/haptics_controller';
import { AppRoutes } from '#/core/navigation/app_routes';
import { preferencesToken } from '#/core/profile/profile_preferences';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { storageLossesToken } from '#/core/storage/storage_losses';
import { openAliasClaim } from '#/features/aliases/presentation/open_alias_claim';
import { confirmWalletDeletion } from '#/features/wallets/presentation/confirm_wallet_deletion';
import { SettingsMessages } from '#/l10n/settings_messages';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { useRouter } from '#/toolkit/navigation/use_router';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocListener } from '#/toolkit/use_bloc_listener';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { useListenable } from '#/toolkit/use_listenable';
import { openLegalPage } from './open_legal_page';
import { askForWalletName } from './rename_wallet_dialog';
import { rescanOpenWallet } from './rescan_open_wallet';
import type { SettingsActions } from './settings_actions';
import { type SettingsBloc, settingsBlocToken } from './settings_bloc';
import {
  SettingsBackupReminderDismissed,
  SettingsHideDustToggled,
  SettingsTokenSpamFilterToggled,
  SettingsWalletDeleteRequested,
  SettingsWalletRenamed,
} from './settings_event';
import { SettingsView } from './settings_view';
import { storeSetting } from './store_setting';

interface WalletSettingsProps {
  readonly onBegin: (bloc: SettingsBloc) => void;
  readonly reload: () => void;
  readonly openDuress: () => Promise<void>;
  readonly onBack?: () => void;
}

/** The settings, for one session of a wallet. */
export function WalletSettings({ onBegin, reload, openDuress, onBack }: WalletSettingsProps) {
  const router = useRouter();
  const snackBars = sl.get(snackBarsToken);
  const haptics = sl.get(hapticsControllerToken);
  const preferences = sl.get(preferencesToken);
  const losses = sl.get(storageLossesToken);
  const bloc = useBloc(() => sl.get(settingsBlocToken), onBegin);
  const state = useBlocState(bloc, (state) => state);
  useBlocListener(bloc, ({ error }) => {
    if (error !== null) {
      snackBars.show(error);
    }
  });

  /** For a page that may change what the settings show. */
  const openAndReload = (location: string) => void router.push(location).then(reload);
  const openSeed = () => openAndReload('/settings/view-seed');
  const actions: SettingsActions = {
    openBackupReminder: openSeed,
    dismissBackupReminder: () => bloc.add(new SettingsBackupReminderDismissed()),
    renameWallet: async () => {
      const name = await askForWalletName(router, state.walletName);
      if (name !== null) {
        bloc.add(new SettingsWalletRenamed({ name }));
      }
    },
    openSecurity: () => openAndReload('/settings/security'),
    openDuress: () => void openDuress(),
    openContacts: () => void router.push('/contacts'),
    openNodes: () => void router.push(AppRoutes.nodePickerFor(state.activeCoin)),
    openAliases: () => void openAliasClaim(router).then(reload),
    setHaptics: (isOn) => void storeSetting(haptics.setEnabled(isOn), losses),
    openSeed,
    openSharedNotes: () => openAndReload('/settings/shared-notes'),
    setSpamFilter: (isOn) => bloc.add(new SettingsTokenSpamFilterToggled({ isOn })),
    setHideDust: (isOn) => bloc.add(new SettingsHideDustToggled({ isOn })),
    rescan: () => void rescanOpenWallet(router),
    deleteWallet: async () => {
      const { activeWalletId } = state;
      const session = sl.get(walletSessionManagerToken);
      if (activeWalletId !== null && (await confirmWalletDeletion(activeWalletId, bloc, session, router))) {
        bloc.add(new SettingsWalletDeleteRequested());
      }
    },
    openLegal: async (page) => {
      if (!(await openLegalPage(page))) {
        snackBars.show(SettingsMessages.linkNotOpened);
      }
    },
    setUkPreview: (isOn) => void storeSetting(StoreRegion.setUkPreview(preferences, isOn), losses),
  };
  return (
    <SettingsView
      state={state}
      haptics={useListenable(haptics, ({ enabled }) => enabled)}
      app={sl.get(deviceToken).packageInfo}
      ukPreview={StoreRegion.ukPreview(preferences)}
      actions={actions}
      onBack={onBack}
    />
  );
}
