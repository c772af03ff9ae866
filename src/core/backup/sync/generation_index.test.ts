/*
 * Checks that the index of judged generations survives a restart, keeps notes made at the same
 * time, prunes itself against a listing and copes with a partly damaged file. Each test starts
 * with an empty fake file system and one index on it. A restart is played by a second
 * `GenerationIndex` over the same files: it has nothing cached and must parse what the first one
 * wrote. Tests that edit the JSON do so before that second index first reads.
 */
import { beforeEach, expect, test } from 'vitest';
import { FakeFileSystem } from '#/platform/files/fake_file_system';
import { GenerationIndex } from './generation_index';
import { IndexedGeneration } from './indexed_generation';
import { testHeader } from './testing/test_header';

const folder = '/support/cloud_backup';
const path = `${folder}/state/generation_index.json`;

const sound = new IndexedGeneration({
  generationId: 'gen_b',
  digest: 'bb',
  verdict: 'verified',
  header: testHeader('gen_b', { lamport: 3, parents: ['gen_a'] }),
  sizeBytes: 35_000,
  serverModifiedAtMs: 7,
});
const damaged = new IndexedGeneration({
  generationId: 'gen_a',
  digest: 'aa',
  verdict: 'corrupt',
  detail: 'not JSON',
});

let files: FakeFileSystem;
let index: GenerationIndex;
beforeEach(() => {
  files = new FakeFileSystem();
  index = new GenerationIndex(files, folder);
});

const read = async () => JSON.parse(await files.readText(path));

test('remembers over a restart what was found, by the bytes that were read', async () => {
  await index.putAll([sound, damaged]);
  expect(await index.noteDownloadFailure('gen_c')).toBe(1);
  const restarted = new GenerationIndex(files, folder);
  expect(await restarted.getIfDigest('gen_b', 'bb')).toEqual(sound);
  expect(await restarted.getIfDigest('gen_a', 'aa')).toEqual(damaged);
  // A null digest from the caller matches no entry, unlike a null in the map that `retainOnly`
  // takes.
  expect([await restarted.getIfDigest('gen_b', 'other'), await restarted.getIfDigest('gen_b', null)]).toEqual(
    [null, null],
  );
  expect(await restarted.noteDownloadFailure('gen_c')).toBe(2);
  await restarted.clearDownloadFailures('gen_c');
  expect(await restarted.noteDownloadFailure('gen_c')).toBe(1);
});

test('notes made at once are all kept', async () => {
  // Each call loads, changes and writes the whole content. Without taking turns, two of them could
  // start from the same state, and the later write would drop the change of the other.
  await Promise.all([index.put(sound), index.noteDownloadFailure('gen_c'), index.put(damaged)]);
  expect(await read()).toMatchObject({
    generations: [{ generationId: 'gen_a' }, { generationId: 'gen_b' }],
    downloadFailures: { gen_c: 1 },
  });
});

test('forgets what is listed no more, or with other bytes', async () => {
  await index.putAll([sound, damaged]);
  await index.noteDownloadFailure('gen_c');
  // gen_b is listed without a digest and stays. gen_a is stored with 'aa' but listed with 'other',
  // so it goes, which makes 1. The failure count of gen_c goes too, but isn't part of the result.
  expect(
    await index.retainOnly(
      new Map([
        ['gen_b', null],
        ['gen_a', 'other'],
      ]),
    ),
  ).toBe(1);
  expect(await read()).toMatchObject({ generations: [{ generationId: 'gen_b' }] });
  expect(await read()).not.toHaveProperty('downloadFailures');
  await index.clear();
  expect([await files.exists(path), await index.getIfDigest('gen_b', 'bb')]).toEqual([false, null]);
});

test('an update of the app looks again at what the version before it could not read', async () => {
  await index.putAll([sound, damaged]);
  // Under another `writerBuild` only sound verdicts are taken over: 'verified' stays, 'corrupt' is
  // dropped.
  await files.writeText(path, JSON.stringify({ ...(await read()), writerBuild: 1 }));
  const updated = new GenerationIndex(files, folder);
  expect(await updated.getIfDigest('gen_b', 'bb')).toEqual(sound);
  expect(await updated.getIfDigest('gen_a', 'aa')).toBeNull();
});

test('one damaged entry costs only itself', async () => {
  await index.putAll([sound, damaged]);
  const { generations, ...rest } = await read();
  // Entries are written sorted by id, so `generations[1]` is gen_b. As its own parent it must be
  // refused.
  const header = { ...generations[1].header, parentIds: ['gen_b'] };
  const strange = [null, 5, { generationId: 'x' }, { ...generations[1], header }, generations[0]];
  await files.writeText(path, JSON.stringify({ ...rest, generations: strange }));
  const restarted = new GenerationIndex(files, folder);
  expect(await restarted.getIfDigest('gen_a', 'aa')).toEqual(damaged);
  expect(await restarted.getIfDigest('gen_b', 'bb')).toBeNull();
});
