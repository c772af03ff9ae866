import { fileURLToPath } from 'node:url';
import { expect, test } from 'vitest';
import { WebPagesChild } from './web_pages_child';

test('a disk that takes no profile is no missing browser', async () => {
  const options = { programs: ['any'], flags: [], scale: 1, ownPort: null, sessionCookies: [] };
  // Nothing can be written below a file.
  const folder = `${fileURLToPath(import.meta.url)}/web`;
  await expect(WebPagesChild.start({ ...options, folder }, () => {}, console)).rejects.toThrow(/ENO/);
  expect(await WebPagesChild.start({ ...options, programs: [], folder }, () => {}, console)).toBeNull();
});
