import { expect, test } from 'vitest';
import { ScanningSyncStatus, type SyncDetail, SyncingSyncStatus } from './sync_status';

const detail: SyncDetail = {
  stage: 'checkingBlocks',
  downloadSpeed: 0,
  walletHeight: 5,
  daemonHeight: 10,
  scanStartHeight: null,
};

test.each([
  [new SyncingSyncStatus({ current: 5, target: 10 }), 0.5],
  [new SyncingSyncStatus({ current: 5, target: 0 }), 0],
  [new SyncingSyncStatus({ current: 11, target: 10 }), 1],
  [new ScanningSyncStatus(1.3, false), 1],
  [new ScanningSyncStatus(-0.2, false), 0],
])('%s has the progress %d', (status, progress) => {
  expect(status.progress).toBe(progress);
});

test('a detail is added to all the rest', () => {
  const syncing = new SyncingSyncStatus({ current: 5, target: 10, from: 2 }).withDetail(detail);
  expect([`${syncing}`, syncing.detail]).toEqual(['SyncingSyncStatus(5/10 from 2)', detail]);
  const scanning = new ScanningSyncStatus(0.256, true).withDetail(detail);
  expect([`${scanning}`, scanning.detail]).toEqual(['ScanningSyncStatus(26%, approximate)', detail]);
});
