/*
 * Joins the settings bloc to the view: the state goes down as a prop, and taps come back through
 * one object of actions. Depending on the row, an action adds an event to the bloc, opens a page
 * or dialog, or asks first and adds its event after the answer. Where a visit may change what is
 * shown, reload runs once the promise of that visit resolves. The duress page may have to wait
 * until the bloc knows about decoys, which a ref and a listener settle between them.
 */
import { useRef } from 'react';
import { AppRoutes } from '#/core/navigation/app_routes';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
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
import { openLegalPage } from './open_legal_page';
import { askForWalletName } from './rename_wallet_dialog';
import { rescanOpenWallet } from './rescan_open_wallet';
import type { SettingsActions } from './settings_actions';
import { type SettingsBloc, settingsBlocToken } from './settings_bloc';
import {
  SettingsBackupReminderDismissed,
  SettingsWalletDeleteRequested,
  SettingsWalletRenamed,
} from './settings_event';
import { SettingsView } from './settings_view';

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
  const bloc = useBloc(() => sl.get(settingsBlocToken), onBegin);
  const state = useBlocState(bloc, (state) => state);
  // A ref, because the listener must read the newest value and a change to it needs no new render.
  const isDuressWanted = useRef(false);
  useBlocListener(bloc, ({ duressOn, error }) => {
    if (error !== null) {
      snackBars.show(error);
    }
    // Reset before the page opens, so that a later state with a known duressOn doesn't open it a
    // second time.
    if (duressOn !== null && isDuressWanted.current) {
      isDuressWanted.current = false;
      void openDuress();
    }
  });

  /** For a page that may change what the settings show. */
  const openAndReload = (location: string) => void router.push(location).then(reload);
  const openSeed = () => openAndReload('/settings/view-seed');
  const actions: SettingsActions = {
    openBackupReminder: openSeed,
    dismissBackupReminder: () => bloc.add(new SettingsBackupReminderDismissed()),
    renameWallet: async () => {
      // Null means that no name was given, and the wallet keeps the one it has.
      const name = await askForWalletName(router, state.walletName);
      if (name !== null) {
        bloc.add(new SettingsWalletRenamed({ name }));
      }
    },
    openSecurity: () => openAndReload('/settings/security'),
    openBackupManager: () => openAndReload('/settings/backup'),
    openDuress: () => {
      // Where it leads depends on the decoys that there are. Who taps before that is known gets there a moment later.
      isDuressWanted.current = state.duressOn === null;
      // With duressOn at true or false the page opens right here. With null the ref stays true and
      // the listener opens it on the first state that has an answer, once, however often the row
      // was tapped before.
      if (!isDuressWanted.current) {
        void openDuress();
      }
    },
    openContacts: () => void router.push('/contacts'),
    openNodes: () => void router.push(AppRoutes.nodePickerFor(state.activeCoin)),
    openAliases: () => void openAliasClaim(router).then(reload),
    openConnectedSites: () => void router.push('/settings/connected-sites'),
    openSeed,
    openSharedNotes: () => openAndReload('/settings/shared-notes'),
    rescan: () => void rescanOpenWallet(router),
    deleteWallet: async () => {
      const { activeWalletId: id, walletName: name } = state;
      const session = sl.get(walletSessionManagerToken);
      // Without an active wallet the null check ends this before a confirmation is asked for. The
      // event is added after the confirmation resolves to true; anything else leaves the wallet
      // alone.
      if (id !== null && (await confirmWalletDeletion({ id, name }, bloc, session, router))) {
        bloc.add(new SettingsWalletDeleteRequested());
      }
    },
    openLegal: async (page) => {
      if (!(await openLegalPage(page))) {
        snackBars.show(SettingsMessages.linkNotOpened);
      }
    },
  };
  return (
    <SettingsView state={state} app={sl.get(deviceToken).packageInfo} actions={actions} onBack={onBack} />
  );
}
