/*
 * Deletes the data of `zano_1` while one step of each kind fails, and checks through the log and
 * the remaining keys that the steps after it still ran.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { createFakeDevice } from '#/platform/fake_device';
import { AppDatabase } from '../database/app_database';
import { AppLogger } from '../utils/logger';
import { WalletDataPurger } from './wallet_data_purger';

afterEach(() => AppLogger.init());

test('a step that fails keeps no other from running', async () => {
  const log: string[] = [];
  AppLogger.init(({ level, message }) => log.push(`${level}: ${message}`));
  const { preferences, databases } = createFakeDevice();
  const keys = ['asset_order_', 'owned_alias_', 'shared_notes_cursor_'];
  for (const key of keys) {
    await preferences.setString(`${key}zano_1`, '');
    // `zano_12` starts with `zano_1`, so a purge that matched ids by their beginning would take
    // this wallet's data too.
    await preferences.setString(`${key}zano_12`, '');
  }
  preferences.fail = (key) => (key === 'asset_order_zano_1' ? new Error('disk full') : null);
  const database = new AppDatabase(databases, async () => 'app.db');
  await database.database();
  await database.close();
  // The database was closed above, so the purge has to open it again, and that fails.
  databases.openError = new Error('locked');
  // Only the first call rejects; the second entry in the list is the same function and succeeds.
  const forget = vi.fn().mockRejectedValueOnce(new Error('offline'));

  await new WalletDataPurger(preferences, database, [forget, forget]).purge('zano_1');
  expect([...preferences.getKeys()]).toEqual(keys.map((key) => `${key}zano_12`));
  expect(forget.mock.calls).toEqual([['zano_1'], ['zano_1']]);
  expect(log).toEqual([
    'warning: WalletDataPurger: could not clear "asset_order_zano_1" (Error: disk full)',
    'warning: WalletDataPurger: could not clear db rows for "zano_1" (Error: locked)',
    'warning: WalletDataPurger: an extra purge failed for "zano_1" (Error: offline)',
    'info: WalletDataPurger: cleared local data for "zano_1".',
  ]);
});
