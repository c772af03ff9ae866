/*
 * Runs `CloudFolder` against real temporary directories, where moving, cutting and copying files
 * plays the part of a cloud's program. Before each test, `home` and `folder` are made anew. A
 * phone is a new `CloudFolder` whose memory file lies in `home` under its writer's name, so two
 * with the same writer are one computer after a restart, and another writer is another computer.
 * Tests mostly sign in, change the directory behind the phone's back, and ask the same phone or a
 * new one.
 */
import {
  cp,
  mkdir,
  mkdtemp,
  readdir,
  readFile,
  rename,
  rm,
  stat,
  symlink,
  truncate,
  writeFile,
} from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { beforeEach, expect, test } from 'vitest';
import { CloudFolder, type CloudFolderOptions } from './cloud_folder';

const password = 'correct horse battery';
const generation = Buffer.from('a sealed backup');
/**
 * "everything" is the word that a later test looks for in the stored files: keysets are sealed,
 * while generations are written as they are given.
 */
const keyset = Buffer.from('{"rootKey":"the key to everything"}');

let home: string;
let folder: string;
let own: string;

beforeEach(async () => {
  home = await mkdtemp(join(tmpdir(), 'wallet-home-'));
  folder = await mkdtemp(join(tmpdir(), 'wallet-cloud-'));
  // Only the path: signing in has to make this directory, and the first test checks that nothing
  // else does.
  own = join(folder, 'Rivevir Ovuvor');
  // Vitest runs a function returned from `beforeEach` after the test, also when that test failed.
  return async () => {
    await rm(home, { recursive: true, force: true });
    await rm(folder, { recursive: true, force: true });
  };
});

/** A phone that begins anew, as after a restart. */
const device = ({ writer = 'phone', ...options }: Partial<CloudFolderOptions> = {}) =>
  new CloudFolder({ folder, password, cost: 16, writer, memory: join(home, writer), ...options });

async function signedIn(options: Partial<CloudFolderOptions> = {}): Promise<CloudFolder> {
  const phone = device(options);
  expect(await phone.authorize()).toMatchObject({ status: 'available' });
  return phone;
}

/**
 * Without a match the path ends in `none`, so that reading it fails instead of hitting another
 * file.
 */
async function fileOf(kind: string): Promise<string> {
  const name = (await readdir(own)).find((each) => each.startsWith(`${kind}-`));
  return join(own, name ?? 'none');
}

/**
 * Sorted, since a list follows the order of file names and tests care only about which ids are
 * there.
 */
const idsOf = (objects: readonly { readonly stableId: string }[]) =>
  objects.map(({ stableId }) => stableId).sort();

test('only signing in makes the account, and a drive that is gone is never an empty one', async () => {
  const phone = device();
  const absent = { provider: 'drive', status: 'temporarilyUnavailable' };
  expect(await phone.accountStatus()).toMatchObject(absent);
  expect(await readdir(folder)).toEqual([]);
  expect(await phone.authorize()).toEqual({
    provider: 'drive',
    status: 'available',
    accountId: own,
    accountLabel: own,
  });
  expect(await phone.list('generation')).toEqual([]);

  // The second round loses the parent too, and nobody signs in between. Missing names alone must
  // give `offline`, because an empty list would look like an account without backups.
  for (const lose of [() => rm(own, { recursive: true }), () => rm(folder, { recursive: true })]) {
    await lose();
    expect(await phone.accountStatus()).toMatchObject(absent);
    await expect(phone.list('generation')).rejects.toMatchObject({ code: 'offline' });
    await expect(phone.put('generation', 'gen_a', generation, {})).rejects.toMatchObject({ code: 'offline' });
  }
  // Asked only after the parent is gone: while it was there, signing in would have begun a new
  // account.
  expect(await phone.authorize()).toMatchObject(absent);
  await expect(readdir(folder)).rejects.toThrow('ENOENT');
});

test('another phone finds what one has put, until it is deleted', async () => {
  const phone = await signedIn();
  const other = device({ writer: 'other' });
  const stored = await phone.put('generation', 'gen_aB', generation, { twFormat: '1' });
  expect(stored).toMatchObject({ kind: 'generation', stableId: 'gen_aB', properties: { twFormat: '1' } });
  expect(await other.list('generation')).toEqual([stored]);
  expect(await other.fetch('generation', 'gen_aB')).toEqual({ ...stored, bytes: generation });
  // `gen_Ab` and `gen_aB` differ only in capitals, which some file systems ignore in names.
  await other.put('generation', 'gen_Ab', Buffer.from('of an id that differs in its capitals'), {});
  await other.put('keyset', 'ks_1', keyset, {});
  expect((await phone.fetch('keyset', 'ks_1')).bytes).toEqual(keyset);

  const names = await readdir(own);
  // Four files: the text file, two generations and one keyset. They must stay four when capitals
  // don't count, or one id would replace the other there.
  expect(new Set(names.map((name) => name.toLowerCase())).size).toBe(4);
  for (const name of names) {
    expect(await readFile(join(own, name), 'utf8')).not.toContain('everything');
  }

  await other.delete('generation', 'gen_aB');
  // The second deletion finds no name with this id and still succeeds, so a caller may repeat one
  // whose answer was lost.
  await other.delete('generation', 'gen_aB');
  expect(idsOf(await phone.list('generation'))).toEqual(['gen_Ab']);
  await expect(phone.fetch('generation', 'gen_aB')).rejects.toMatchObject({ code: 'not_found' });
});

test('nothing is overwritten: who puts other bytes learns of the first ones', async () => {
  const phone = await signedIn();
  const first = await phone.put('generation', 'gen_a', generation, {});
  // The answer carries the digest of the bytes already there, by which the caller can tell that
  // its own were not stored.
  expect(await phone.put('generation', 'gen_a', Buffer.from('another'), {})).toEqual(first);
  expect(await phone.put('generation', 'gen_a', generation, {})).toEqual(first);
  expect((await phone.fetch('generation', 'gen_a')).bytes).toEqual(generation);
});

test.each([
  ['generation', generation],
  ['keyset', keyset],
] as const)('a %s that arrives in pieces is not there yet, and never damaged', async (kind, content) => {
  const phone = await signedIn();
  await phone.put(kind, 'a', content, {});
  const path = await fileOf(kind);
  const whole = await readFile(path);
  // Nothing, all but the last byte, and zeros in full length. The third has the right size, so
  // only its content gives it away.
  const pieces = [
    () => truncate(path, 0),
    () => writeFile(path, whole.subarray(0, -1)),
    () => writeFile(path, Buffer.alloc(whole.length)),
  ];
  for (const arrive of pieces) {
    await arrive();
    // A list goes by names and reads no content, so the id stays in it; `fetch` compares the bytes
    // with the digest in the name.
    expect(idsOf(await phone.list(kind))).toEqual(['a']);
    await expect(phone.fetch(kind, 'a')).rejects.toMatchObject({ code: 'not_found' });
  }
  // Its owner still has it, and mends a file that the cloud lost half of.
  await phone.put(kind, 'a', content, {});
  // The digest in the name matched, but the file didn't read back, so `put` wrote it again instead
  // of answering with the one it held.
  expect((await phone.fetch(kind, 'a')).bytes).toEqual(content);
});

test("strangers' files and copies made in a conflict don't count, and a deletion takes the copies too", async () => {
  const phone = await signedIn();
  // The format puts `.v1` into the name. Without it two of the replacements below would change
  // nothing and give the original path.
  await phone.put('generation', 'gen_a', generation, { twFormat: '1' });
  const path = await fileOf('generation');
  const copies = [
    path.replace('.v1', '.sync-conflict-20270101-120000-ABCDEFG.v1'),
    `${path} (1)`,
    path.replace('generation-', '.syncing.generation-'),
    path.replace('.v1', ' (conflicted copy).v1'),
  ];
  for (const copy of copies) {
    await writeFile(copy, generation);
  }
  await writeFile(join(own, `generation-1-${'0'.repeat(64)}.v1`), 'a name with an id that is none');
  await writeFile(join(own, 'holiday.jpg'), 'a photo');
  await mkdir(join(own, `generation-me-${'0'.repeat(64)}`));
  // These are `gen_a` and the directory: `me` is base32 for "a", so its name reads as an object.
  // `1` isn't a base32 digit, so that file doesn't count. Fetching "a" then fails because a
  // directory has no bytes to read.
  expect(await phone.list('generation')).toHaveLength(2);
  await expect(phone.fetch('generation', 'a')).rejects.toMatchObject({ code: 'not_found' });

  await phone.delete('generation', 'gen_a');
  const left = await readdir(own);
  // `m5sw4` is how "gen_" begins in base32. The search is for a part of the name, as in `delete`,
  // so that it also covers the copy that starts with `.syncing.`.
  expect(left.filter((name) => name.includes('generation-m5sw4'))).toEqual([]);
  expect(left).toContain('holiday.jpg');
});

test('with another password nothing is read, taken for empty or written', async () => {
  const phone = await signedIn();
  await phone.put('keyset', 'ks_1', keyset, {});
  // The generation is what makes this a backup. With the keyset alone, the stranger could begin
  // here with a password of its own.
  await phone.put('generation', 'gen_1', generation, {});
  const before = await readdir(own);
  const stranger = device({ password: 'correct horse batteri' });
  expect(await stranger.accountStatus()).toMatchObject({ status: 'wrongPassword' });
  expect(await stranger.authorize()).toMatchObject({ status: 'wrongPassword' });
  for (const call of [
    () => stranger.list('keyset'),
    () => stranger.fetch('keyset', 'ks_1'),
    () => stranger.put('generation', 'gen_a', generation, {}),
    () => stranger.delete('keyset', 'ks_1'),
  ]) {
    await expect(call()).rejects.toMatchObject({ code: 'wrong_password' });
  }
  expect(await readdir(own)).toEqual(before);

  // A backup that was deleted needs its password no longer, whatever keys were left.
  await device().delete('generation', 'gen_1');
  expect(await stranger.authorize()).toMatchObject({ status: 'available' });
  // The stranger's sign-in added a second text file with its own salt; the first one still fits
  // the old password.
  expect(await device().authorize()).toMatchObject({ status: 'available' });
});

/** Two phones that begin before their clouds have met, and what each folder brings to the other. */
async function meet(passwordOfSecond: string, hasKeys = true): Promise<void> {
  const first = await signedIn();
  await first.put('keyset', 'ks_1', keyset, {});
  await first.put('generation', 'gen_1', generation, {});
  // This name must not look like a twin, such as `Rivevir Ovuvor (1)`, or the second phone would
  // find the first one's files and not begin by itself.
  const away = `${own} of the first`;
  await rename(own, away);
  const second = await signedIn({ writer: 'second', password: passwordOfSecond });
  if (hasKeys) {
    await second.put('keyset', 'ks_2', keyset, {});
  }
  // Both text files now lie side by side, each with its own random salt, so no name replaces
  // another.
  for (const name of await readdir(away)) {
    await rename(join(away, name), join(own, name));
  }
}

test('phones that both began before they met open the keys of each other', async () => {
  await meet(password);
  const phone = device();
  // One password fits both text files, and each keyset opens with the key derived from the salt in
  // its own name.
  expect(idsOf(await phone.list('keyset'))).toEqual(['ks_1', 'ks_2']);
  expect((await phone.fetch('keyset', 'ks_1')).bytes).toEqual(keyset);
  expect((await phone.fetch('keyset', 'ks_2')).bytes).toEqual(keyset);
});

test('of two folders that a cloud keeps apart none is forgotten', async () => {
  await (await signedIn()).put('keyset', 'ks_1', keyset, {});
  await rename(own, `${own} (1)`);
  const phone = await signedIn();
  // Signing in was content with the text file in the twin and made nothing. This `put` makes the
  // directory with the usual name again, so the objects now lie in two.
  await phone.put('generation', 'gen_a', generation, {});
  expect((await phone.fetch('keyset', 'ks_1')).bytes).toEqual(keyset);
  expect(await device().list('generation')).toHaveLength(1);
  await phone.delete('keyset', 'ks_1');
  expect(await device().list('keyset')).toEqual([]);
});

/**
 * The same writer as the second phone in `meet`, and so the same memory.
 */
const slip = { writer: 'second', password: 'a slip of the keys' };

test('a folder that was moved is the same account, and another one in its place is not', async () => {
  const phone = await signedIn();
  await phone.put('keyset', 'ks_1', keyset, {});
  // More than a check: it is the first look that finds a keyset in use, and so hands its salt to
  // the memory together with this place. The copies below are recognised by that salt.
  expect(await phone.accountStatus()).toMatchObject({ accountId: own });
  for (const name of ['moved', 'again']) {
    const place = join(home, name);
    await cp(folder, place, { recursive: true });
    const label = join(place, 'Rivevir Ovuvor');
    const there = device({ folder: place });
    expect(await there.authorize()).toMatchObject({ accountId: own, accountLabel: label });
    expect(await there.accountStatus()).toMatchObject({ accountId: own });
  }
  const another = await mkdtemp(join(home, 'another-'));
  const begun = join(another, 'Rivevir Ovuvor');
  // The memory is the same, but nothing here is sealed with a salt it knows, so the id is the new
  // path.
  expect(await device({ folder: another }).authorize()).toMatchObject({ accountId: begun });
});

test('a slip in the password locks no other phone out, and both learn of it until it is mended', async () => {
  await meet(slip.password);
  for (const [phone, id] of [
    [device(), 'ks_1'],
    [device(slip), 'ks_2'],
  ] as const) {
    // Each phone has a keyset here that its password opens. That keeps it from being turned away
    // as a newcomer, although the other's keyset stays shut.
    expect(await phone.accountStatus()).toMatchObject({ status: 'available', hasOtherPassword: true });
    expect(idsOf(await phone.list('keyset'))).toEqual([id]);
  }
  const corrected = device({ writer: 'second' });
  expect(idsOf(await corrected.list('keyset'))).toEqual(['ks_1']);
  // The `ks_2` sealed after the slip has a salt that this password doesn't fit, so it doesn't
  // count as held and a new file is written.
  await corrected.put('keyset', 'ks_2', keyset, {});
  expect((await device().fetch('keyset', 'ks_2')).bytes).toEqual(keyset);
});

test('who deletes a backup can begin again beside one with another password', async () => {
  await meet(slip.password);
  await device().delete('keyset', 'ks_1');
  expect(await device().authorize()).toMatchObject({ status: 'available' });
  // Same password, other memory: the first phone has noted that it opened a keyset here, while the
  // third has not, and no keyset is left that would open for it.
  expect(await device({ writer: 'third' }).authorize()).toMatchObject({ status: 'wrongPassword' });
});

test('who has nothing in the folder yet takes the password that is in use there', async () => {
  await meet(slip.password, false);
  expect(await device(slip).accountStatus()).toMatchObject({ status: 'wrongPassword' });
  expect(await device(slip).authorize()).toMatchObject({ status: 'wrongPassword' });
  // The second phone left only a text file. Another password counts once a keyset is sealed with
  // it.
  expect(await device().accountStatus()).not.toHaveProperty('hasOtherPassword');
});

test('who threw away the text file gets it back by signing in, if the password is right', async () => {
  const before = await signedIn();
  await before.put('keyset', 'ks_1', keyset, {});
  await before.put('generation', 'gen_1', generation, {});
  const [guide = ''] = await readdir(own);
  // Makes sure that the first name is the text file's before it is removed.
  expect(await readFile(join(own, guide), 'utf8')).toContain('RIVEVIR_CLOUD_PASSWORD');
  await rm(join(own, guide));
  expect(await device().accountStatus()).toMatchObject({ status: 'temporarilyUnavailable' });
  // Begins nothing, because a whole keyset lies beside a generation and this password doesn't open
  // it.
  expect(await device({ password: 'another password' }).authorize()).toMatchObject({
    status: 'wrongPassword',
  });
  const phone = await signedIn();
  // The same name again, since the salt was taken from the keyset that opened and not drawn anew.
  expect(await readdir(own)).toContain(guide);
  expect((await phone.fetch('keyset', 'ks_1')).bytes).toEqual(keyset);
});

/** A folder on another drive than the temporary ones, as Linux has one in memory. */
async function otherDrive(): Promise<string | null> {
  const drive = await mkdtemp('/dev/shm/wallet-drive-').catch(() => null);
  // `dev` tells file systems apart. Null where there is no second one, and the test is skipped.
  return drive && (await stat(drive)).dev !== (await stat(home)).dev ? drive : null;
}

test('a drive that was pulled out is not begun anew in the empty folder that stays, and a deleted backup is', async ({
  skip,
}) => {
  const drive = await otherDrive();
  if (drive === null) {
    return skip();
  }
  try {
    const place = join(home, 'stick');
    // The link plays the mount point: while it stands, the path leads to the other drive.
    await symlink(drive, place);
    const stick = { folder: place };
    await signedIn(stick);
    await rm(join(drive, 'Rivevir Ovuvor'), { recursive: true });
    // The drive is still there and only the account's directory was deleted, so beginning again is
    // allowed.
    await signedIn(stick);

    await rm(place);
    // An ordinary empty directory on the drive of `home`, like a mount point whose drive was
    // pulled out.
    await mkdir(place);
    expect(await device(stick).authorize()).toMatchObject({ status: 'temporarilyUnavailable' });
    expect(await readdir(place)).toEqual([]);
    // Without a memory of a drive at this path, an empty directory is a place to begin.
    await signedIn({ ...stick, writer: 'who never had one there' });
  } finally {
    // It lies outside `home` and `folder`, so the cleanup after each test doesn't reach it.
    await rm(drive, { recursive: true });
  }
});
