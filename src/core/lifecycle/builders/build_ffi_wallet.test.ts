/*
 * Runs the real container on a fake device and compares two Monero wallets, one from each factory.
 * Opening fails for both, and the sync status left behind tells whether the wallet meant to
 * connect.
 */
import { afterEach, expect, test } from 'vitest';
import { init } from '#/injection_container';
import { createFakeDevice } from '#/platform/fake_device';
import { sl } from '#/toolkit/locator';
import { CoinType } from '../../coins/coin_type';
import { offlineWalletFactoryToken, walletFactoryToken } from '../../wallet/lifecycle_wallet';
import { ConnectingSyncStatus, NotConnectedSyncStatus } from '../../wallet/sync_status';

afterEach(() => sl.reset());

const location = (coin: CoinType) => ({ coin, path: '/support/wallet', password: 'secret' });

test('only the offline Monero wallet looks for no node', async () => {
  await init(createFakeDevice());
  for (const [token, Status] of [
    [walletFactoryToken, ConnectingSyncStatus],
    [offlineWalletFactoryToken, NotConnectedSyncStatus],
  ] as const) {
    // Building succeeds without an engine, since the factory opens nothing; the failure comes with
    // `open`.
    const wallet = await sl.get(token)(location(CoinType.monero));
    await expect(wallet.open()).rejects.toThrow(); // There is no engine.
    expect(wallet.currentSyncStatus).toBeInstanceOf(Status);
  }
});
