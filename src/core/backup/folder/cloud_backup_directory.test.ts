/*
 * Checks that preparing the backup folder creates it, asks the device to exclude it from its own
 * backups, and passes a refusal on. A device without a handler for this is accepted, while one
 * that refuses is not.
 */
import { expect, test } from 'vitest';
import { ChannelError } from '#/platform/channels/channels';
import { FakeChannels } from '#/platform/channels/fake_channels';
import { FakeFileSystem } from '#/platform/files/fake_file_system';
import { prepareCloudBackupDirectory } from './cloud_backup_directory';
import { MethodChannelOsBackupExclusion } from './method_channel_os_backup_exclusion';

test('the folder is there and excluded before anybody writes into it', async () => {
  const files = new FakeFileSystem();
  const channels = new FakeChannels();
  const exclusion = new MethodChannelOsBackupExclusion(channels);
  // This device has no backups of its own.
  expect(await prepareCloudBackupDirectory(files, exclusion)).toBe('/support/cloud_backup');

  // The folder exists from the first call, so this also shows that preparing it again works.
  const excluded: unknown[] = [];
  channels.methods.set('doz.iredarezavovi.ziv/os_backup', { exclude: (value) => excluded.push(value) });
  await prepareCloudBackupDirectory(files, exclusion);
  expect(excluded).toEqual([{ path: '/support/cloud_backup' }]);
  expect(await files.list('/support/cloud_backup')).toEqual([]);

  // Here the handler exists but throws. Carrying on would leave the folder in use without the
  // exclusion.
  channels.methods.set('doz.iredarezavovi.ziv/os_backup', {
    exclude: () => {
      throw new ChannelError('refused');
    },
  });
  await expect(prepareCloudBackupDirectory(files, exclusion)).rejects.toThrow(ChannelError);
});
