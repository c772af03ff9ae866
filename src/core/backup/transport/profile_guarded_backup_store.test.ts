import { expect, test } from 'vitest';
import { ActiveProfile } from '../../profile/active_profile';
import type { BackupGenerationStore } from './backup_generation_store';
import { ProfileGuardedBackupStore } from './profile_guarded_backup_store';
import { UnsupportedBackupGenerationStore } from './unsupported_backup_generation_store';

const outOfReach = { kind: 'offline', message: 'the provider could not be reached' };

function guarded(store: BackupGenerationStore) {
  const profile = new ActiveProfile();
  const isAway = () => profile.isDecoy || profile.changing;
  return { profile, store: new ProfileGuardedBackupStore(store, isAway, profile.changingNow) };
}

test('a decoy profile reaches nobody, and looks as if the cloud was out of reach', async () => {
  const { profile, store } = guarded(new UnsupportedBackupGenerationStore());
  expect(await store.accountStatus()).toMatchObject({ status: 'unsupported', isAvailable: false });
  expect(await store.readHeadHint()).toBeNull();
  await expect(store.listAll('keyset')).rejects.toMatchObject({ kind: 'unsupported' });
  profile.id = '0123456789ab' as typeof profile.id;
  for (const call of [
    () => store.authorize(),
    () => store.accountStatus(),
    () => store.putImmutable('keyset', 'a', new Uint8Array()),
    () => store.listAll('keyset'),
    () => store.fetchByStableId('keyset', 'a'),
    () => store.deleteByStableId('keyset', 'a'),
    () => store.readHeadHint(),
    () => store.writeHeadHint(new Uint8Array(), null),
  ]) {
    await expect(call()).rejects.toMatchObject(outOfReach);
  }
  expect(store.provider).toBe('icloud');
});

test('a call that hangs ends when the profile begins to change', async () => {
  const hanging = new UnsupportedBackupGenerationStore();
  const { profile, store } = guarded(Object.assign(hanging, { listAll: () => new Promise<never>(() => {}) }));
  const listing = store.listAll('generation');
  profile.beginChange();
  await expect(listing).rejects.toMatchObject(outOfReach);
});

test('what is on its way when the profile begins to change arrives whole', async () => {
  const way = Promise.withResolvers<void>();
  const arrived = Promise.withResolvers<readonly number[]>();
  const inner = Object.assign(new UnsupportedBackupGenerationStore(), {
    async putImmutable(_kind: string, _id: string, bytes: Uint8Array): Promise<never> {
      await way.promise;
      arrived.resolve([...bytes]);
      throw new Error('no answer');
    },
  });
  const { profile, store } = guarded(inner);
  const key = Uint8Array.of(1, 2);
  const upload = store.putImmutable('keyset', 'a', key).finally(() => key.fill(0));
  profile.beginChange();
  await expect(upload).rejects.toMatchObject(outOfReach);
  way.resolve();
  expect(await arrived.promise).toEqual([1, 2]);
});
