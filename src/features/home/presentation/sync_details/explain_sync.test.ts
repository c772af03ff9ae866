/*
 * Checks when the explanation warns that older Monero blocks take longer: only while syncing, and
 * only below a certain block.
 */
import { expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { SyncedSyncStatus, SyncingSyncStatus } from '#/core/wallet/sync_status';
import { sampleConnection } from '../../testing/sample_connection';
import { explainSync } from './explain_sync';

// The limit of 2,688,888 lies between the two Monero blocks. Zano at the lower one shows that the
// coin matters too.
test.each([
  { coin: CoinType.monero, current: 2_688_000, isSlow: true },
  { coin: CoinType.monero, current: 2_689_000, isSlow: false },
  { coin: CoinType.zano, current: 2_688_000, isSlow: false },
])('$coin.name is said to be slow at block $current: $isSlow', ({ coin, current, isSlow }) => {
  const connection = sampleConnection(coin);
  const status = new SyncingSyncStatus({ current, target: 3_600_000 });
  // Restoring and plain syncing have different texts, and the sentence has to be added to both.
  for (const isRestoring of [true, false]) {
    const { body } = explainSync(status, coin, { isRestoring, connection });
    expect(body.includes('take longer')).toBe(isSlow);
  }
  const { body } = explainSync(SyncedSyncStatus.instance, coin, { isRestoring: false, connection });
  expect(body).not.toContain('take longer');
});
