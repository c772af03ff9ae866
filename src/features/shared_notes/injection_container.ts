/*
 * Registers what the shared notes page takes from the locator: seed access through registerOnce,
 * then a factory for the bloc. The bloc's four parts are looked up inside the factory's callback,
 * so they have to be registered by the time a bloc is built, not yet when this function runs.
 */
import { checkSeedReauthOptionsToken } from '#/core/seed_access/check_seed_reauth_options';
import { initSeedAccess } from '#/core/seed_access/init_seed_access';
import { reauthenticateForSeedToken } from '#/core/seed_access/reauthenticate_for_seed';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { sharedNotesSyncServiceToken } from '#/core/shared_notes/shared_notes_sync_service';
import { sl } from '#/toolkit/locator';
import {
  SharedNotesSettingsBloc,
  sharedNotesSettingsBlocToken,
} from './presentation/shared_notes_settings_bloc';

export function initSharedNotesDependencies(): void {
  sl.registerOnce(initSeedAccess);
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
