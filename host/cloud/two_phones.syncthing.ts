import { readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { beforeAll, expect, test } from 'vitest';
import { type CloudPhone, startCloudPhone } from '../testing/cloud_phone';
import { SyncedFolders } from '../testing/synced_folders';

const backup = (text: string) => Buffer.from(`a sealed backup: ${text}`);

let clouds: SyncedFolders;
let ann: CloudPhone['store'];
let ben: CloudPhone['store'];

beforeAll(async () => {
  clouds = await SyncedFolders.start();
  const phones = await Promise.all(clouds.folders.map((folder) => startCloudPhone(folder)));
  const [first, second] = phones.map(({ store }) => store);
  if (!first || !second) {
    throw new Error('Both phones are needed.');
  }
  [ann, ben] = [first, second];
  return async () => {
    await Promise.all(phones.map(({ host }) => host.stop()));
    await clouds.stop();
  };
});

async function idsOf(store: CloudPhone['store'], kind: 'generation' | 'keyset'): Promise<string[]> {
  return (await store.listAll(kind)).map(({ stableId }) => stableId).sort();
}

test('what one phone puts arrives whole at the other, and a deletion too', async () => {
  await ann.authorize();
  await ann.putImmutable('keyset', 'ks_Ann', backup('keys'));
  const large = Buffer.alloc(8_000_000, 'many notes ');
  await ann.putImmutable('generation', 'gen_1', large);

  // Until the account itself has arrived, its absence is told as such.
  await expect.poll(async () => (await ben.accountStatus()).status).toBe('available');
  await expect.poll(() => idsOf(ben, 'generation')).toEqual(['gen_1']);
  await expect
    .poll(async () => (await ben.fetchByStableId('generation', 'gen_1')).bytes.length)
    .toBe(large.length);
  await expect.poll(() => idsOf(ben, 'keyset')).toEqual(['ks_Ann']);
  expect(Buffer.from((await ben.fetchByStableId('keyset', 'ks_Ann')).bytes)).toEqual(backup('keys'));

  await ben.deleteByStableId('generation', 'gen_1');
  await expect.poll(() => idsOf(ann, 'generation')).toEqual([]);
});

test('phones that were parted lose nothing of either', async () => {
  await clouds.part();
  for (const [store, name] of [
    [ann, 'ann'],
    [ben, 'ben'],
  ] as const) {
    await store.putImmutable('generation', `gen_${name}`, backup(name));
    await store.putImmutable('keyset', 'ks_both', backup('the same keys'));
    // One id with two contents, which no app makes: the cloud still must not drop either without a word.
    await store.putImmutable('generation', 'gen_twice', backup(name));
  }
  expect(await idsOf(ann, 'generation')).toEqual(['gen_ann', 'gen_twice']);
  await clouds.meet();
  const names = async () => {
    const folders = clouds.folders.map((folder) => readdir(join(folder, 'Rivevir Ovuvor')));
    return (await Promise.all(folders)).map((all) => all.filter((name) => !name.startsWith('.')));
  };
  // The text file, two keysets and four generations.
  await expect.poll(async () => (await names()).map(({ length }) => length)).toEqual([7, 7]);
  expect((await names()).flat().filter((name) => name.includes('conflict'))).toEqual([]);
  for (const store of [ann, ben]) {
    expect(await idsOf(store, 'generation')).toEqual(['gen_ann', 'gen_ben', 'gen_twice']);
    expect(await idsOf(store, 'keyset')).toEqual(['ks_Ann', 'ks_both']);
  }
  const twice = await Promise.all(
    [ann, ben].map((store) => store.fetchByStableId('generation', 'gen_twice')),
  );
  expect(twice[0]).toEqual(twice[1]);
});
