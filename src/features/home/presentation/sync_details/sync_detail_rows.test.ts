/*
 * Checks which rows the sync sheet lists for a given state, and how their figures are worded. A
 * helper fills in an empty home state and turns the rows into a record from label to value, so a
 * missing label means a hidden row. The clock text is also tested directly at its limits.
 */
import { expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { DaemonNode } from '#/core/nodes/daemon_node';
import { defaultNodeForCoin } from '#/core/nodes/node_presets';
import {
  ConnectingSyncStatus,
  ScanningSyncStatus,
  type SyncDetail,
  SyncedSyncStatus,
  SyncingSyncStatus,
} from '#/core/wallet/sync_status';
import { sampleConnection } from '../../testing/sample_connection';
import { WalletHomeState } from '../wallet_home_state';
import { elapsedText } from './elapsed_text';
import { syncDetailRows } from './sync_detail_rows';

const minute = 60_000;
const blocks = { current: 1_234_000, target: 1_250_500 };
/**
 * These heights differ from those in blocks on purpose: 1,600 less 100 leaves 1,500, while the
 * outer pair would leave 16,500. The result shows which pair was used.
 */
const detail = (changes: Partial<SyncDetail>) =>
  new SyncingSyncStatus({
    ...blocks,
    detail: {
      stage: 'gettingBlocks',
      downloadSpeed: 0,
      walletHeight: 100,
      daemonHeight: 1_600,
      scanStartHeight: null,
      ...changes,
    },
  });

/**
 * The record keeps the order of the rows but drops their second line, so node addresses go
 * unchecked here.
 */
function rows(
  sync: Partial<WalletHomeState>,
  progress: number | null = null,
  {
    isRestoring = false,
    connection = sampleConnection(CoinType.zano),
    chosenNode = null as DaemonNode | null,
  } = {},
) {
  const state = WalletHomeState.empty.copyWith({ coin: CoinType.zano, ...sync });
  const shown = syncDetailRows(state, { progress, isRestoring, connection, chosenNode });
  return Object.fromEntries(shown.map(({ label, value }) => [label, value]));
}

test('a sync by heights counts blocks, one by steps says what the step can say', () => {
  const times = { syncEta: 125 * minute, syncElapsed: 3_725_000 };
  // A speed of 9.96 is below 10 and keeps one decimal, which rounds it to 10.0. The elapsed
  // 3,725,000 ms are 1 hour, 2 minutes and 5 seconds.
  expect(rows({ ...times, syncStatus: new SyncingSyncStatus(blocks), syncBlocksPerSec: 9.96 }, 0.42)).toEqual(
    {
      Progress: '42%',
      Blocks: '1,234,000 of 1,250,500',
      'Blocks remaining': '16,500',
      Speed: '~10.0 blocks/s',
      'Time remaining': '2h 5m left',
      Elapsed: '1:02:05',
      Network: 'Zano',
      Node: defaultNodeForCoin(CoinType.zano).label,
    },
  );
  expect(
    rows({ ...times, syncStatus: detail({ stage: 'checkingBlocks' }) }, null, { isRestoring: true }),
  ).toMatchObject({
    'Blocks remaining': '1,500',
    Speed: 'Measuring…',
    'Rough time remaining': '2h 5m left',
  });
  // A speed and a remaining time are both supplied, yet neither may show at this step.
  const atEnd = rows({ ...times, syncStatus: detail({ stage: 'updatingBalance' }), syncBlocksPerSec: 5 });
  expect(Object.keys(atEnd)).toEqual(['Elapsed', 'Network', 'Node']);
});

test('a finished wallet keeps its full bar, and no clock runs', () => {
  const synced = rows({ syncStatus: SyncedSyncStatus.instance, syncElapsed: 1 }, 1);
  expect(Object.keys(synced)).toEqual(['Progress', 'Network', 'Node']);
  expect(synced.Progress).toBe('100%');
  expect(rows({ syncStatus: new ScanningSyncStatus(0.5, true) }, 0.5).Progress).toBe('About 50%');
  // Zero is a known time and must show, unlike null.
  expect(rows({ syncStatus: ConnectingSyncStatus.instance, syncElapsed: 0 }).Elapsed).toBe('0:00');
});

test('the node that is asked is named, and beside it the one that the user wants', () => {
  const own = DaemonNode.custom(CoinType.zano, 'own.test:80');
  const connection = sampleConnection(CoinType.zano, 'unreachable').copyWith({
    since: new Date(2020, 0, 2, 9, 5),
  });
  expect(rows({}, null, { connection, chosenNode: own })).toEqual({
    Network: 'Zano',
    Node: defaultNodeForCoin(CoinType.zano).label,
    'Your choice': 'own.test:80',
    'Not syncing since': 'Jan 2, 2020 at 9:05 AM',
  });
  // A choice equal to the node in use adds no row.
  expect(rows({}, null, { chosenNode: connection.node })).not.toHaveProperty('Your choice');
});

// The cases sit around the change of unit: 999,600 rounds to 1,000 KB and so must already read as
// megabytes.
test.each([
  [500, '1 KB/s'],
  [999_400, '999 KB/s'],
  [999_600, '1.0 MB/s'],
  [2_340_000, '2.3 MB/s'],
])('%d bytes per second read %s', (downloadSpeed, text) => {
  expect(rows({ syncStatus: detail({ downloadSpeed }) })['Download speed']).toBe(text);
});

test('the elapsed time ends where its clock does', () => {
  // 400,000,000 ms are more than 111 hours and stop at the highest reading; a negative time reads
  // as zero.
  expect([247_000, 400_000_000, -1].map(elapsedText)).toEqual(['4:07', '99:59:59', '0:00']);
});
