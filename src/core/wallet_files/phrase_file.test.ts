import { expect, test } from 'vitest';
import { createFakeDevice } from '#/platform/fake_device';
import { FileSystemError } from '#/platform/files/file_system';
import { defaultWalletFilePath } from './default_wallet_file_path';
import { keepPhraseTwice, otherPhraseOf } from './phrase_file';

test.each([
  ['EIO', Uint8Array.of(1)],
  ['EBUSY', null], // It may be whole, and have more than the copy.
])('of a phrase file that gives %s the copy is %s', async (code, expected) => {
  const { files } = createFakeDevice();
  const path = defaultWalletFilePath(files, 'bitcoin_1');
  await files.writeBytes(path, Uint8Array.of(1));
  await keepPhraseTwice(files, 'bitcoin_1');
  files.fail = (operation, of) =>
    operation === 'readBytes' && of === path ? new FileSystemError(code, path, 'Not read') : null;
  expect(await otherPhraseOf(files, 'bitcoin_1')).toEqual(expected);
});
