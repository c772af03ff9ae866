/*
 * Checks that the three clearing steps don't depend on each other: the first one rejects, and the
 * two after it still run.
 */
import { afterEach, expect, test } from 'vitest';
import { AppLogger } from '../utils/logger';
import { clearProfileWebData } from './clear_profile_web_data';

afterEach(() => AppLogger.init());

test('what can not be cleared keeps nothing else from being cleared', async () => {
  const lines: string[] = [];
  const cleared: string[] = [];
  AppLogger.init(({ message }) => lines.push(message));
  const clear = (name: string) => async () => {
    cleared.push(name);
  };
  await clearProfileWebData({
    clearSites: () => Promise.reject(new TypeError('session=secret')),
    clearImages: clear('images'),
    clearCopied: clear('copied'),
  });
  expect(cleared).toEqual(['images', 'copied']);
  // The log gets the type of the error but not its message, which can quote private data, as the
  // session value does here.
  expect(lines).toEqual(['Profile: could not clear cookies and site storage (TypeError).']);
});
