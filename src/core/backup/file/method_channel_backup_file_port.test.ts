/*
 * Checks how the port turns the device's replies into results, null or exceptions, with fake
 * channels in place of the device. Each test starts with new channels and no taps. Replies and
 * taps are both queues that are used up call by call, and a tap that is missing from its queue
 * counts as a refusal.
 */
import { beforeEach, expect, test } from 'vitest';
import { backupFileChannel } from '#/platform/channels/backup_file';
import { ChannelError } from '#/platform/channels/channels';
import { FakeChannels } from '#/platform/channels/fake_channels';
import { MethodChannelBackupFilePort } from './method_channel_backup_file_port';

const bytes = new Uint8Array([1]);

let channels: FakeChannels;
let taps: boolean[];
let port: MethodChannelBackupFilePort;

beforeEach(() => {
  channels = new FakeChannels();
  taps = [];
  port = new MethodChannelBackupFilePort({ channels, askForTap: async () => taps.shift() ?? false });
});

/** What the device answers, one call after the other. */
function answer(method: 'save' | 'pick', ...replies: unknown[]): void {
  // An Error in the queue is thrown and anything else is returned. An empty queue gives undefined.
  const next = () => {
    const reply = replies.shift();
    if (reply instanceof Error) {
      throw reply;
    }
    return reply;
  };
  channels.methods.set(backupFileChannel, { [method]: next });
}

// Only a plain true counts as saved; null, the reply to a cancelled dialog, becomes false.
test.each([
  [true, true],
  [false, false],
  [null, false],
])('a device that answers %s has saved the file: %s', async (reply, isSaved) => {
  answer('save', reply);
  expect(await port.save(bytes, 'a.twbackup')).toBe(isSaved);
  expect(channels.calls).toMatchObject([{ method: 'save', value: { name: 'a.twbackup', bytes } }]);
});

test('a chosen file comes whole or not at all', async () => {
  // One reply for each pick below. The third has a name but no bytes, which has to fail and not
  // pass for a cancelled dialog.
  answer('pick', { bytes, name: 'a.twbackup' }, null, { name: 'a.twbackup' }, new ChannelError('too_large'));
  expect(await port.pick()).toEqual({ bytes });
  expect(await port.pick()).toBeNull();
  await expect(port.pick()).rejects.toMatchObject({ kind: 'failed', detail: 'no bytes' });
  await expect(port.pick()).rejects.toMatchObject({ kind: 'tooLarge', detail: 'too_large' });
  // The limit is 32 × 1,024 × 1,024 = 33,554,432 bytes.
  expect(channels.calls[0]?.value).toEqual({ maxBytes: 33_554_432 });
});

test('a dialog that needs a tap opens after it, and who does not tap has cancelled', async () => {
  const needsTap = new ChannelError('needs_tap');
  // The first save uses two replies and the tap true. The second uses one reply and the tap false,
  // so the device is not called again. The third uses the last two replies and the tap true, and
  // ends with the error of its second call.
  answer('save', needsTap, true, needsTap, needsTap, new ChannelError('io'));
  taps = [true, false, true];
  expect(await port.save(bytes, '')).toBe(true);
  expect(await port.save(bytes, '')).toBe(false);
  await expect(port.save(bytes, '')).rejects.toMatchObject({ kind: 'failed', detail: 'io' });
});

test('a device without such dialogs says so', async () => {
  const expected = { kind: 'failed', detail: 'no handler' };
  await expect(port.save(bytes, '')).rejects.toMatchObject(expected);
  await expect(port.pick()).rejects.toMatchObject(expected);
});
