/*
 * Checks that a map of entries survives damage to either of the two files that hold it,
 * `x.entries` and its `.copy`. Before each test a second save replaces the first, whose bytes stay
 * in `older`. `damage` then changes the files and opens a new `EntryFile`, so what `load` returns
 * comes from the disk and not from memory. Both files being gone counts as empty, while damage
 * that leaves no whole file is refused.
 */
import { createHash } from 'node:crypto';
import { mkdir, mkdtemp, readdir, readFile, rename, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { ownFolder } from '../testing/own_folder';
import { EntryFile } from './entry_file';

const entries = new Map([
  ['a', 'new'],
  ['b', 'Ü\n2'],
]);
let folder: string;
let path: string;
let file: EntryFile<string>;
let older: Buffer;
const log: string[] = [];

beforeEach(async () => {
  log.length = 0;
  folder = await mkdtemp(join(tmpdir(), 'wallet-entries-'));
  path = join(folder, 'x.entries');
  file = open();
  await file.save(new Map([['deleted', 'old']]));
  older = await readFile(path);
  await file.save(entries);
});
afterEach(() => rm(folder, { recursive: true }));

/** As the next start does. */
function open(): EntryFile<string> {
  return new EntryFile(path, {
    log: { info: () => {}, warn: (text) => log.push(text) },
    hold: ownFolder,
  });
}

const bothFiles = () => Promise.all([readFile(path), readFile(`${path}.copy`)]);

/** Null deletes the file; undefined leaves it. */
type Fault = ((bytes: Buffer) => Buffer | null) | undefined;

/** Happens between two starts. */
async function damage(...faults: Fault[]): Promise<void> {
  // Faults go by position, the first for the file and the second for the copy. An emptied file is
  // a `Buffer` of length 0, which still counts as true below and is written.
  for (const [index, fault] of faults.entries()) {
    const target = index === 0 ? path : `${path}.copy`;
    const bytes = fault?.(await readFile(target));
    if (bytes === null) {
      await rm(target);
    } else if (bytes) {
      await writeFile(target, bytes);
    }
  }
  file = open();
}

const emptied: Fault = () => Buffer.alloc(0);
const missing: Fault = () => null;
const short: Fault = (bytes) => bytes.subarray(0, -5);
/**
 * Keeps the length, so the content itself has to give the change away.
 */
const changed: Fault = (bytes) => Buffer.from(bytes.toString().replace('new', 'old'));
const behind: Fault = () => older;

it.each<[string, Fault[]]>([
  ['the file is emptied', [emptied]],
  ['the file is missing', [missing]],
  ['the file is cut short', [short]],
  ['the file is changed', [changed]],
  ['the copy is missing', [undefined, missing]],
  ['the copy is changed', [undefined, changed]],
  ['the copy is behind', [undefined, behind]],
  ['an older file was put in its place', [behind]],
])('loses nothing when %s, and makes both whole again', async (_, faults) => {
  await damage(...faults);
  expect(await file.load()).toEqual(entries);
  const [one, other] = await bothFiles();
  expect(one).toEqual(other);
  // An older file is whole, so it is replaced without a warning; each of the other faults gives
  // one.
  expect(log.length).toBe(faults.includes(behind) ? 0 : 1);
  // Now the copy alone has to do, which shows that it is whole too.
  await damage(emptied);
  expect(await file.load()).toEqual(entries);
});

it('keeps what both have when one is put back after new ones have begun', async () => {
  const old = await readFile(path);
  await damage(missing, missing);
  await file.load();
  await file.save(new Map([['b', 'newer']]));
  await damage(() => old);
  // The newer file wins for `b`, while `a`, which it lacks, comes from the older one.
  const both = new Map([
    ['b', 'newer'],
    ['a', 'new'],
  ]);
  expect([...(await file.load())]).toEqual([...both]);
  await damage(emptied);
  expect(await file.load()).toEqual(both);
});

it('reads the entries alone, as they were stored at first', async () => {
  const json = JSON.stringify([...entries]);
  // The checksum in hex, a line break and the JSON, with nothing else.
  await writeFile(path, `${createHash('sha256').update(json).digest('hex')}\n${json}`);
  await rm(`${path}.copy`);
  expect(await open().load()).toEqual(entries);
});

it('forgets nothing while the files are gone, as when a disk is not there for a moment', async () => {
  const away = `${folder}-away`;
  await rename(folder, away);
  // The same `EntryFile` still knows them, so the save further down adds to these and doesn't
  // start from nothing.
  expect(await file.load()).toEqual(entries);
  await rename(away, folder);
  await file.save(new Map([...(await file.load()), ['c', '3']]));
  expect(await open().load()).toEqual(new Map([...entries, ['c', '3']]));
});

it.each<[string, Fault[]]>([
  ['both are damaged', [changed, short]],
  ['both are emptied', [emptied, emptied]],
  ['one is damaged and the other missing', [missing, changed]],
])('refuses, and leaves all as it is, when %s', async (_, faults) => {
  await damage(...faults);
  // The refusal may not move, add or remove a file.
  const names = await readdir(folder);
  await expect(file.load()).rejects.toMatchObject({ code: 'Damaged' });
  expect(await readdir(folder)).toEqual(names);
});

it('treats a file that cannot be read as an error, not as an empty one', async () => {
  await damage(missing, missing);
  expect(await file.load()).toEqual(new Map());
  // A folder at the path can't be read as a file, which is not the same as a missing one.
  await mkdir(path);
  await expect(file.load()).rejects.toMatchObject({ code: 'EISDIR' });
});

it('changes neither file when there is no room for both', async () => {
  const before = await bothFiles();
  // A folder with the name of the copy's temporary file makes that write fail, which has to happen
  // before either real file is replaced.
  await mkdir(`${path}.copy.tmp`);
  await expect(file.save(new Map())).rejects.toMatchObject({ code: 'EISDIR' });
  expect(await bothFiles()).toEqual(before);
  expect(await readdir(folder)).not.toContain('x.entries.tmp');
});
