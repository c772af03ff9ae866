import { afterEach, expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { offlineWalletFactoryToken, walletFactoryToken } from '#/core/wallet/lifecycle_wallet';
import { ConnectingSyncStatus, NotConnectedSyncStatus } from '#/core/wallet/sync_status';
import { init } from '#/injection_container';
import { createFakeDevice } from '#/platform/fake_device';
import { sl } from '#/toolkit/locator';

afterEach(() => sl.reset());

const location = (coin: CoinType) => ({ coin, path: '/support/wallet', password: 'secret' });

test('only the offline Monero wallet looks for no node', async () => {
  await init(createFakeDevice());
  for (const [token, Status] of [
    [walletFactoryToken, ConnectingSyncStatus],
    [offlineWalletFactoryToken, NotConnectedSyncStatus],
  ] as const) {
    const wallet = await sl.get(token)(location(CoinType.monero));
    await expect(wallet.open()).rejects.toThrow(); // There is no engine.
    expect(wallet.currentSyncStatus).toBeInstanceOf(Status);
  }
});
