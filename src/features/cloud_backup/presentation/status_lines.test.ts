/*
 * Checks the texts that statusLines gives for a backup, by laying a few changed fields over a
 * sample status. Times are built relative to one fixed moment that is also passed in as now, so
 * the results don't depend on the clock. Tones aren't compared, only the texts and their order.
 */
import { expect, test } from 'vitest';
import type { CloudBackupStatus } from '#/core/backup/sync/cloud_backup_status';
import { sampleWallets } from '#/features/duress/testing/sample_wallets';
import { sampleCoverage, sampleStatus } from '../testing/sample_backup';
import { statusLines } from './status_lines';

const minute = 60_000;
const now = new Date('2027-01-01T12:00:00Z');
const ago = (minutes: number) => ({ lastVerifiedAtMs: now.getTime() - minutes * minute });
/**
 * The error and the retry time go together here because a retry line needs both. Minutes may be
 * negative: -1 puts the retry in the past, and its line is then left out.
 */
const retryIn = (minutes: number) => ({
  ...ago(0),
  lastErrorText: 'offline',
  nextRetryAtMs: now.getTime() + minutes * minute,
});
const failed = "The last backup didn't go through.";
const states = ['captured', 'notCaptured', 'deferred', 'failed', 'needsPassphrase'] as const;
/**
 * Gives each of the five wallets the state at its own index: the slice holds one state, so the
 * first is captured and the fifth needsPassphrase.
 */
const wallets = sampleWallets(5).flatMap((wallet, index) =>
  states.slice(index, index + 1).map((state) => sampleCoverage(wallet, state)),
);

test.each<[Partial<CloudBackupStatus>, string[]]>([
  [{ lastVerifiedAtMs: null }, ['Not backed up yet']],
  [ago(0.9), ['Last backed up just now']],
  [ago(61), ['Last backed up 1h ago']],
  [ago(25 * 60), ['Last backed up 1d ago']],
  [{ ...ago(2), dirty: true }, ['Last backed up 2m ago', 'Changes waiting to back up']],
  [
    { ...ago(2), dirty: true, wallets },
    [
      'Last backed up 2m ago',
      '2 wallets waiting to back up',
      '1 wallet backs up once it finishes recovering',
      "2 wallets couldn't be backed up",
    ],
  ],
  [retryIn(90), ['Last backed up just now', failed, 'Will retry in 1h']],
  [retryIn(12), ['Last backed up just now', failed, 'Will retry in 12m']],
  [retryIn(0.5), ['Last backed up just now', failed, 'Will retry soon']],
  [retryIn(-1), ['Last backed up just now', failed]],
  [
    { ...retryIn(90), dirty: true, wallets, pauseReason: 'remoteDeleted' },
    ['The backup was deleted from Google Drive. Turn cloud backup off and on again to start a new one.'],
  ],
])('a backup with %o', (backup, expected) => {
  // With a pause reason one line is expected, although that case also has an error, a retry and
  // waiting wallets.
  const lines = statusLines(sampleStatus(backup), { provider: 'Google Drive', now });
  expect(lines.map(({ text }) => text)).toEqual(expected);
});
