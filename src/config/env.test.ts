/*
 * Checks how ".env" text is split into settings, and when a getter of `Env` falls back to its
 * default.
 */
import { afterEach, expect, test } from 'vitest';
import { apiEndpoint } from './deployment';
import { Env, parseEnv } from './env';

// `Env` keeps its values in module state, so loading an empty text clears them for the next test.
afterEach(() => Env.load(async () => ''));

test('reads settings line by line', () => {
  const text = [
    '\uFEFF# keys',
    'HELIUS_API_KEY = abc=def== ',
    'export NOTES_API_URL="https://notes.example/#a"',
    '#TRONGRID_API_KEY=old',
    'EMPTY=',
    'no setting',
  ].join('\r\n');
  // Only the first "=" divides key from value, so "abc=def==" stays whole, and a "#" within a
  // value is kept.
  expect([...parseEnv(text)]).toEqual([
    ['HELIUS_API_KEY', 'abc=def=='],
    ['NOTES_API_URL', 'https://notes.example/#a'],
    ['EMPTY', ''],
  ]);
});

test('an empty or missing value, and a file that can not be read, give the default', async () => {
  await Env.load(async () => 'SOLANA_PROXY_URL=\nHELIUS_API_KEY=k');
  expect(Env.solanaProxyUrl).toBe(apiEndpoint);
  expect(Env.heliusApiKey).toBe('k');
  await expect(Env.load(() => Promise.reject(new Error('gone')))).rejects.toThrow('gone');
  expect(Env.notesApiUrl).toBe(apiEndpoint);
});
