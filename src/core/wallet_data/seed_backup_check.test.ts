import { afterEach, expect, test, vi } from 'vitest';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { CoinType } from '../coins/coin_type';
import { WalletRegistry } from '../registry/wallet_registry';
import { AppLogger } from '../utils/logger';
import { type CloudCoverage, SeedBackupCheck } from './seed_backup_check';

afterEach(() => AppLogger.init());

async function setUp(readCloudStatus: (() => Promise<CloudCoverage>) | null) {
  const registry = new WalletRegistry(new FakePreferences());
  for (const id of ['new', 'safe']) {
    const backupConfirmed = id === 'safe';
    await registry.add({ id, coin: CoinType.zano, displayName: id, createdAt: 0, backupConfirmed });
  }
  return new SeedBackupCheck(registry, readCloudStatus);
}

test.each([
  ['covered by the cloud', { enabled: true, covers: (id: string) => id === 'new' }, false, true],
  ['not covered', { enabled: true, covers: () => false }, true, true],
  ['without cloud backup', null, true, false],
])('a seed that nobody wrote down, %s', async (_, cloud, needsBackup, cloudBackupOn) => {
  const check = await setUp(cloud && (async () => cloud));
  expect(await check.forWallet('new')).toEqual({ needsBackup, cloudBackupOn });
});

test('the cloud is asked only when it matters, and its failure covers nothing', async () => {
  const lines: string[] = [];
  AppLogger.init(({ message }) => lines.push(message));
  const read = vi.fn(() => Promise.reject(new TypeError('a secret')));
  const check = await setUp(read);
  for (const id of ['safe', 'unknown']) {
    expect(await check.forWallet(id)).toEqual({ needsBackup: false, cloudBackupOn: false });
  }
  expect(read).not.toHaveBeenCalled();
  expect(await check.forWallet('new')).toEqual({ needsBackup: true, cloudBackupOn: false });
  expect(lines).toEqual(['SeedBackupCheck: cloud status unreadable (TypeError).']);
});
