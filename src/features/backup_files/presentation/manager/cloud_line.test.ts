/*
 * Checks the text and the warning flag of `cloudLine` for each kind of status, against a fixed
 * time.
 */
import { expect, test } from 'vitest';
import { CloudBackupStatus } from '#/core/backup/sync/cloud_backup_status';
import { sampleCoverage, sampleStatus } from '#/features/cloud_backup/testing/sample_backup';
import { sampleWallets } from '#/features/duress/testing/sample_wallets';
import { cloudLine } from './cloud_line';

const minuteMs = 60_000;
/**
 * Thirty days after the epoch, so that even a backup from eight days earlier has a positive time.
 */
const now = new Date(30 * 24 * 60 * minuteMs);
/**
 * Counts back from `now`; -3 therefore lies three minutes ahead, as when clocks differ, and still
 * reads as just now.
 */
const verified = (minutes: number) => sampleStatus({ lastVerifiedAtMs: now.getTime() - minutes * minuteMs });
const failed = sampleWallets(2).map((wallet) => sampleCoverage(wallet, 'failed'));

// The paused row has failed wallets too, which shows that the pause wins. 90 minutes are rounded
// down to 1h.
test.each<[string, boolean, CloudBackupStatus | null]>([
  ['Automatic and always up to date.', false, null],
  ['Turn on automatic backups', false, CloudBackupStatus.disabled],
  ['Backup is paused', true, verified(5).copyWith({ pauseReason: 'quota', wallets: failed })],
  ["2 wallets couldn't be backed up", true, verified(5).copyWith({ wallets: failed })],
  ['Not backed up yet', true, sampleStatus({ lastVerifiedAtMs: null })],
  ['Backed up just now', false, verified(-3)],
  ['Last backed up 59m ago', false, verified(59)],
  ['Last backed up 1h ago', false, verified(90)],
  ['Last backed up 8d ago', true, verified(8 * 24 * 60)],
])('"%s", worth a look: %s', (text, needsAttention, status) => {
  expect(cloudLine(status, now)).toEqual({ text, needsAttention });
});
