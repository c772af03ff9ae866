import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { sharedNotesSyncServiceToken } from '#/core/shared_notes/shared_notes_sync_service';
import { checkSeedReauthOptionsToken } from '#/features/seed_view/domain/check_seed_reauth_options';
import { reauthenticateForSeedToken } from '#/features/seed_view/domain/reauthenticate_for_seed';
import { initViewSeedDependencies } from '#/features/seed_view/injection_container';
import { sl } from '#/toolkit/locator';
import {
  SharedNotesSettingsBloc,
  sharedNotesSettingsBlocToken,
} from './presentation/shared_notes_settings_bloc';

export function initSharedNotesDependencies(): void {
  sl.registerOnce(initViewSeedDependencies);
  sl.registerFactory(
    sharedNotesSettingsBlocToken,
    () =>
      new SharedNotesSettingsBloc({
        sharedNotes: sl.get(sharedNotesSyncServiceToken),
        session: sl.get(walletSessionManagerToken),
        checkOptions: sl.get(checkSeedReauthOptionsToken),
        reauthenticate: sl.get(reauthenticateForSeedToken),
      }),
  );
}
