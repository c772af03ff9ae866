import { type DecoyProfiles, unfinishedDecoysKey } from '#/core/profile/decoy_profiles';
import { profilePreferencesToken } from '#/core/profile/profile_preferences';
import { tryProfileStep } from '#/core/profile/try_profile_step';
import { secureStorageToken } from '#/core/storage/secure_storage';
import { sl, type Token } from '#/toolkit/locator';
import { decoyChangesToken } from './data/decoy_changes_token';
import { duressServiceToken } from './domain/duress_service';

/** What others ask of the duress mode when none of its pages was opened. Its code is loaded at the first question. */
export const lateDecoyProfiles: DecoyProfiles = {
  renameDecoysOf: (...renamed) =>
    tryProfileStep('decoys have kept the old name of their wallet', async () => {
      if (sl.get(profilePreferencesToken).decoys.length > 0) {
        await (await load(duressServiceToken)).renameDecoysOf(...renamed);
      }
    }),
  deleteAll: async () => (await load(decoyChangesToken)).removeAll(),
  decoysLostWithLastWallet: async () => (await load(duressServiceToken)).decoysLostWithLastWallet(),
};

/** Erases what a change of the duress mode left when the app ended during it. Belongs after the first screen. */
export function endBrokenDecoyChanges(): Promise<void> {
  return tryProfileStep('a broken change could not be ended', async () => {
    if (await sl.get(secureStorageToken).contains(unfinishedDecoysKey)) {
      await (await load(decoyChangesToken)).finishEarlier();
    }
  });
}

async function load<T>(service: Token<T>): Promise<T> {
  const { initDuressService } = await import('./init_duress_service');
  sl.registerOnce(initDuressService);
  return sl.get(service);
}
