/*
 * Checks that folderTrouble turns errors of the drive into a ChannelError by their code and hands
 * others back unchanged.
 */
import { expect, test } from 'vitest';
import { ChannelError } from '#/platform/channels/channels';
import { folderTrouble } from './folder_trouble';

test.each([
  ['ENOSPC', 'quota'],
  ['EACCES', 'restricted'],
  ['EIO', 'offline'],
  ['ENOTCONN', 'offline'],
  ['UNKNOWN', 'offline'],
])('%s of the drive is "%s" to the app, without the path in its text', (code, expected) => {
  // The path is in the text as in Node's own errors, so the exact message below shows that it was
  // dropped.
  const error = Object.assign(new Error(`${code}: '/home/ada/cloud'`), { code });
  const trouble = folderTrouble(error);
  expect(trouble).toBeInstanceOf(ChannelError);
  expect(trouble).toMatchObject({ code: expected, message: `the folder can't be used: ${code}` });
});

test('a fault of our own keeps its name', () => {
  const error = Object.assign(new TypeError('no bytes'), { code: 'ERR_INVALID_ARG_TYPE' });
  expect(folderTrouble(error)).toBe(error);
});
