/*
 * Checks where the files of the real and the decoy profiles lie, and what goes when a decoy is
 * deleted. Two tests use a fake device, where paths are plain strings. The one between them
 * reaches a real folder through a local host, because it needs a stray file beside a database.
 */
import { readdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { HostDatabases } from '#/platform/databases/host_databases';
import { createFakeDevice } from '#/platform/fake_device';
import { HostFileSystem } from '#/platform/files/host_file_system';
import { startLocalHost } from '../../../host/testing/local_host';
import { ActiveProfile } from './active_profile';
import { ProfilePaths } from './profile_paths';

const decoy = '0123456789ab';

test('each profile has files of its own, and a decoy profile can be deleted with all of them', async () => {
  const device = createFakeDevice();
  const profile = new ActiveProfile();
  const paths = new ProfilePaths(profile, device);
  // Reads `profile.id` at each call, so the same function answers for the decoy once the id has
  // changed.
  const places = async () => [await paths.contactsFileFor(profile.id), await paths.databaseFile()];
  expect(await places()).toEqual(['/support/contacts.json', '/databases/rivevir_ovuvor.db']);
  profile.id = decoy;
  const [contacts = '', database = ''] = await places();
  expect(contacts).toBe(`/support/profiles/${decoy}/contacts.json`);
  expect(database).toBe(`/databases/profile_${decoy}.db`);

  await device.files.writeText(contacts, '[]');
  const opened = await device.databases.open(database);
  await opened.execute('CREATE TABLE t (value)');
  await opened.close();
  const otherDecoy = 'ba9876543210';
  // Asking for the path already makes the folder, so two decoys are present and the parent folder
  // must outlive the first deletion.
  await paths.contactsFileFor(otherDecoy);
  await paths.deleteProfileFiles(decoy);
  expect((await device.files.list('/support/profiles')).map(({ name }) => name)).toEqual([otherDecoy]);
  await paths.deleteProfileFiles(otherDecoy);
  expect(await device.files.list('/support')).toEqual([]);
  // Opening makes a new, empty database, so the missing table proves that the old one is gone.
  await expect((await device.databases.open(database)).query('SELECT * FROM t')).rejects.toThrow(
    'no such table',
  );
});

test('what is left of a database goes too, without a profile folder', async () => {
  const host = await startLocalHost();
  try {
    const link = await host.connect();
    const files = new HostFileSystem(link);
    const databases = new HostDatabases(link.services.databases);
    const folder = join(host.dataFolder, 'databases');
    // Only the side file exists, so deletion has to get past the missing profile folder and the
    // missing main database.
    await writeFile(join(folder, `profile_${decoy}.db-wal`), 'transfers');
    await new ProfilePaths(new ActiveProfile(), { files, databases }).deleteProfileFiles(decoy);
    expect(await readdir(folder)).toEqual([]);
  } finally {
    await host.stop();
  }
});

// Wrong case, 11 or 13 characters and path parts must all fail before anything is deleted: ".."
// would turn the folder into /support itself.
test.each(['real', '', '..', '0123456789AB', '0123456789a', '0123456789abc', '0123456789ab/..'])(
  'never deletes the files of "%s"',
  async (id) => {
    const device = createFakeDevice();
    const file = '/support/profiles/contacts.json';
    await device.files.makeFolder('/support/profiles');
    await device.files.writeText(file, '[]');
    await expect(new ProfilePaths(new ActiveProfile(), device).deleteProfileFiles(id)).rejects.toThrow(
      RangeError,
    );
    expect(await device.files.exists(file)).toBe(true);
  },
);
