/*
 * Checks when readCloudSettings gives a cloud and when it gives a reason instead; with neither
 * variable set there is no reason either.
 */
import { expect, test } from 'vitest';
import { readCloudSettings } from './cloud_settings';

test.each([
  [undefined, undefined, null],
  [undefined, 'correct horse', 'There is no cloud backup: RIVEVIR_CLOUD names no folder.'],
  ['/cloud', undefined, expect.stringContaining('RIVEVIR_CLOUD_PASSWORD is not set')],
  ['/cloud', '11 letters.', expect.stringContaining('at least 12 characters')],
])('with the folder %j and the password %j there is no cloud', (folder, password, cloudProblem) => {
  const settings = readCloudSettings({ RIVEVIR_CLOUD: folder, RIVEVIR_CLOUD_PASSWORD: password });
  expect(settings).toEqual({ cloud: null, cloudProblem });
});

test('a folder and a password of twelve characters are a cloud', () => {
  // Exactly the shortest length allowed, the space included; the eleven characters above are
  // refused.
  const password = 'twelve chars';
  // The folder isn't compared, as `resolve` puts a drive letter before it on Windows.
  expect(readCloudSettings({ RIVEVIR_CLOUD: '/cloud', RIVEVIR_CLOUD_PASSWORD: password })).toMatchObject({
    cloud: { password },
    cloudProblem: null,
  });
});
