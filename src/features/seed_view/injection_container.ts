/*
 * Registers the seed view with the locator: first the shared seed access, then a factory for its
 * bloc. The use cases are looked up when the factory builds a bloc, not at registration. The bloc
 * also gets a callback that marks the open wallet as backed up.
 */
import { markBackupConfirmedToken } from '#/core/lifecycle/mark_backup_confirmed';
import { checkSeedReauthOptionsToken } from '#/core/seed_access/check_seed_reauth_options';
import { fetchSeedToken } from '#/core/seed_access/fetch_seed';
import { initSeedAccess } from '#/core/seed_access/init_seed_access';
import { reauthenticateForSeedToken } from '#/core/seed_access/reauthenticate_for_seed';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { sl } from '#/toolkit/locator';
import { ViewSeedBloc, viewSeedBlocToken } from './presentation/view_seed_bloc';

export function initViewSeedDependencies(): void {
  sl.registerOnce(initSeedAccess);
  sl.registerFactory(
    viewSeedBlocToken,
    () =>
      new ViewSeedBloc({
        checkOptions: sl.get(checkSeedReauthOptionsToken),
        reauthenticate: sl.get(reauthenticateForSeedToken),
        fetchSeed: sl.get(fetchSeedToken),
        onPhraseShown: confirmBackup,
      }),
  );
}

/** Who has seen or copied the phrase isn't reminded to back it up. */
async function confirmBackup(): Promise<void> {
  // Read when the callback runs, not when the bloc is built, so the mark goes to the wallet open
  // at that time. With none open nothing is marked.
  const { walletId } = sl.get(walletSessionManagerToken);
  if (walletId !== null) {
    await sl.get(markBackupConfirmedToken).call(walletId);
  }
}
