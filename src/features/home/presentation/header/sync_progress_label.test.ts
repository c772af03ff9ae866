/*
 * Checks the label of an unfinished sync against a table of statuses, ETAs and shown shares. The
 * rounding of the percentage and the wording of the ETA are tested along with it, at their edges:
 * 59,999 ms is still under a minute, while 60 minutes turn into 1h 0m.
 */
import { expect, test } from 'vitest';
import {
  ConnectingSyncStatus,
  NotConnectedSyncStatus,
  ScanningSyncStatus,
  type SyncDetail,
  SyncingSyncStatus,
  type SyncStatus,
} from '#/core/wallet/sync_status';
import { syncProgressLabel } from './sync_progress_label';

const minute = 60_000;
const detail: SyncDetail = {
  stage: 'connecting',
  downloadSpeed: 0,
  walletHeight: 0,
  daemonHeight: 0,
  scanStartHeight: null,
};
/**
 * Height 420 of the default 1,000 gives 42%; height 5 gives 0.5%, which is floored to 0 and left
 * out of the label.
 */
const syncing = (current: number, target = 1_000) => new SyncingSyncStatus({ current, target });

// A finished count still reads 99%, a displayProgress of 0.17 wins over the status's own 0.42, and
// a target of 0 shows no share even with a displayProgress of 0.5.
test.each<[status: SyncStatus, eta: number | null, displayProgress: number | null, label: string]>([
  [new ConnectingSyncStatus(detail), 3 * minute, null, 'Connecting…'],
  [ConnectingSyncStatus.instance, null, null, 'Syncing…'],
  [NotConnectedSyncStatus.instance, 3 * minute, null, 'Syncing… (3m left)'],
  [syncing(5), null, null, 'Syncing…'],
  [syncing(420), null, null, 'Syncing… 42%'],
  [syncing(420), 59_999, null, 'Syncing 42% (<1m left)'],
  [syncing(420), 60 * minute, 0.17, 'Syncing 17% (1h 0m left)'],
  [syncing(1_000), null, null, 'Syncing… 99%'],
  [syncing(0, 0), null, 0.5, 'Syncing…'],
  [new ScanningSyncStatus(0.005, true), null, null, 'Scanning…'],
  [new ScanningSyncStatus(0.005, false), 125 * minute, null, 'Scanning… (2h 5m left)'],
  [new ScanningSyncStatus(0.42, false), null, null, 'Scanning… 42%'],
  [new ScanningSyncStatus(0.42, false), 3 * minute, null, 'Scanning 42% (3m left)'],
  [new ScanningSyncStatus(0.42, true), null, null, 'Scanning… about 42%'],
  [new ScanningSyncStatus(0.42, true), 3 * minute, null, 'Scanning… about 42% (3m left)'],
])('%s, %s ms left, shown as %s: "%s"', (status, eta, displayProgress, label) => {
  expect(syncProgressLabel({ status, eta, displayProgress })).toBe(label);
});
