/*
 * Feeds errors to recordFailure and checks three places against each other: the result it returns,
 * the state it stores, and the lines it logs. The state lives in a fake file system that is made
 * anew for each test, so failures add up within a test only. Time stands still at nowMs and chance
 * is one fixed byte, which makes each wait an exact number.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { FakeFileSystem } from '#/platform/files/fake_file_system';
import { AppLogger } from '../../utils/logger';
import { MalformedGenerationException, UnsupportedGenerationException } from '../format/backup_exceptions';
import { CloudStoreException } from '../transport/cloud_store_exception';
import { recordFailure } from './record_failure';
import { PauseException, PublishVerificationException } from './sync_exceptions';
import { SyncStateStore } from './sync_state_store';

const hour = 60 * 60 * 1000;
const nowMs = 1000 * hour;

let states: SyncStateStore;
let lines: string[];
beforeEach(() => {
  states = new SyncStateStore(new FakeFileSystem(), '/support/cloud_backup', () => 'dev_1');
  lines = [];
  AppLogger.init(({ message }) => lines.push(message));
});
afterEach(() => AppLogger.init());

/** Without more words chance takes a fifth off each wait. */
const record = (error: unknown, chance = 0) =>
  recordFailure(error, { states, nowMs, random: () => new Uint8Array([chance]) });

test.each([
  [new PauseException('needsNewerApp', 'too new'), 'needsNewerApp', 'too new', 'needsNewerApp'],
  [
    new UnsupportedGenerationException(2),
    'UnsupportedGenerationException',
    expect.any(String),
    'needsNewerApp',
  ],
  [new CloudStoreException('accountChanged', 'another'), 'accountChanged', 'another', 'accountChanged'],
  [new CloudStoreException('quota', 'full'), 'quota', 'full', 'quota'],
  [new CloudStoreException('notFound', 'gone'), 'notFound', 'gone', null],
  [new PublishVerificationException('gen_1', 'differs'), 'verification', 'differs', null],
  [new MalformedGenerationException('no magic'), 'MalformedGenerationException', 'no magic', null],
  [new SyntaxError('abandon ability able'), 'error', 'SyntaxError', null],
  [new Error('ENOSPC: no space left'), 'diskFull', 'Error', null],
])('%s', async (error, kind, message, pauseReason) => {
  // An error either pauses or is tried again. Only the second kind counts as a failure in a row,
  // so a pause leaves the count at 0.
  const willRetry = pauseReason === null;
  expect(await record(error)).toMatchObject({ kind, message, pauseReason, willRetry });
  expect(await states.read()).toMatchObject({
    lastErrorKind: kind,
    lastErrorText: message,
    pauseReason,
    consecutiveFailures: willRetry ? 1 : 0,
  });
  // The SyntaxError above quotes words of a phrase. Its name alone may reach the log and the
  // state.
  expect(lines.join()).not.toContain('abandon');
});

test('each failure in a row waits longer, up to six hours', async () => {
  const waits: number[] = [];
  for (let i = 0; i < 12; i++) {
    const { nextRetryAtMs } = await record(new CloudStoreException('offline', 'gone'));
    waits.push(((nextRetryAtMs ?? 0) - nowMs) / 1000);
  }
  // With chance 0 the first wait is 30 s less a fifth, so 24 s, and it doubles from there. The
  // tenth is 24 × 512 = 12,288 s. The next would be 24,576 s, but six hours less a fifth, 17,280
  // s, is the limit.
  expect(waits).toEqual([24, 48, 96, 192, 384, 768, 1536, 3072, 6144, 12_288, 17_280, 17_280]);
  expect(lines.at(-1)).toBe('CloudBackup: sync failed (offline: gone); retry #12 in 17280s.');
});

test('waits as long as the account asks for, and not all devices alike', async () => {
  const asked = new CloudStoreException('throttled', 'slowly', 2 * hour);
  expect((await record(asked)).nextRetryAtMs).toBe(nowMs + 2 * hour);
  // Without the reset the next error would be the second in a row and wait 48 s instead of 24 s.
  await states.reset();
  expect((await record(new Error())).nextRetryAtMs).toBe(nowMs + 24_000);
  await states.reset();
  // The highest byte adds a fifth to the 30 s where 0 takes one off.
  expect((await record(new Error(), 255)).nextRetryAtMs).toBe(nowMs + 36_000);
});

test('an account that is full is looked at again after a day', async () => {
  await record(new CloudStoreException('quota', 'full'));
  expect((await states.read()).nextRetryAtMs).toBe(nowMs + 24 * hour);
  // What fails meanwhile leaves the reason to pause.
  await record(new CloudStoreException('offline', 'gone'));
  expect(await states.read()).toMatchObject({ pauseReason: 'quota', lastErrorKind: 'offline' });
});
