/*
 * Checks that the store has one current keyset, keeps the earlier ones through changes and failed
 * writes, and refuses damaged records. Each case starts from its own fake storage and mostly
 * compares the ids from `readAll`: the current one first, the others sorted by id.
 */
import { expect, test } from 'vitest';
import { FakeSecretStore } from '#/platform/secret_store/fake_secret_store';
import { secureRandom } from '../../crypto/secure_random';
import { AccountKeyset } from '../format/account_keyset';
import { BackupKeysetStore } from './backup_keyset_store';

const a = AccountKeyset.generate('ks_a', 5, secureRandom);
const b = AccountKeyset.generate('ks_b', 5, secureRandom);
const c = AccountKeyset.generate('ks_c', 5, secureRandom);

function storeWith(secrets: Iterable<readonly [string, string]> = []) {
  const storage = new FakeSecretStore(secrets);
  const store = new BackupKeysetStore(storage);
  const ids = async () => (await store.readAll()).map(({ keysetId }) => keysetId);
  return { storage, store, ids };
}

test('the newest keyset seals, and none is forgotten', async () => {
  const { ids, store } = storeWith();
  expect(await store.read()).toBeNull();
  // Writing c puts b in the ring, the second c changes nothing, and a puts c there: a is current,
  // with b and c in the ring.
  for (const keyset of [b, c, c, a]) {
    await store.write(keyset);
  }
  expect(await ids()).toEqual(['ks_a', 'ks_b', 'ks_c']);
  // Now c leaves the ring and a enters it. `addKnown` then does nothing, since c is current.
  await store.write(c);
  await store.addKnown(c);
  expect(await ids()).toEqual(['ks_c', 'ks_a', 'ks_b']);
  // Equal ids wouldn't show that the keys themselves survived the moves.
  expect((await store.readAll()).map((keyset) => keyset.toStorageJson())).toEqual(
    [c, a, b].map((keyset) => keyset.toStorageJson()),
  );
  await store.delete();
  expect(await ids()).toEqual([]);
});

test('an app that ends while it changes the keyset still has both', async () => {
  const { ids, storage, store } = storeWith();
  await store.write(a);
  // In the order in which `write` touches them. In the second round a is already in the ring when
  // the write of b fails, so a is stored twice but must be listed once.
  for (const broken of ['cloud_backup_keyring_v1', 'cloud_backup_keyset_v1']) {
    storage.fail = (operation, key) => (operation === 'write' && key === broken ? new Error('killed') : null);
    await expect(store.write(b)).rejects.toThrow('killed');
    expect(await ids()).toEqual(['ks_a']);
  }
  storage.fail = () => null;
  await store.write(b);
  expect(await ids()).toEqual(['ks_b', 'ks_a']);
});

test('damaged records are told, and left as they are', async () => {
  const record = JSON.stringify(a.toStorageJson());
  const ring = 'cloud_backup_keyring_v1';
  // An entry that isn't an object is passed over, and the one after it is still read.
  expect(await storeWith([[ring, `[5,${record}]`]]).ids()).toEqual(['ks_a']);
  expect(await storeWith([[ring, '']]).ids()).toEqual([]);
  await expect(storeWith([[ring, '{}']]).ids()).rejects.toThrow('keyring is not a list');
  const current = 'cloud_backup_keyset_v1';
  await expect(storeWith([[current, '[]']]).ids()).rejects.toThrow('keyset record is not an object');
  // Without its opening brace the record can't be parsed. The anchored pattern makes sure that the
  // message quotes nothing of it.
  await expect(storeWith([[current, record.slice(1)]]).ids()).rejects.toThrow(/^not JSON$/);
});
