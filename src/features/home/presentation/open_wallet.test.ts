/*
 * Runs OpenWallet against a fake wallet whose first address read and first sync start both fail,
 * then checks that a later sync status fills in the address and balance that had stayed null.
 */
import { expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { NetworkException } from '#/core/error/exceptions';
import { SyncedSyncStatus } from '#/core/wallet/sync_status';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { OpenWallet } from './open_wallet';

/**
 * A zero-delay timer fires after the promise callbacks already queued, so reads that OpenWallet
 * starts without awaiting can finish before the state is checked.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve));

test('what the wallet could not tell at first is asked again as its sync goes on', async () => {
  const wallet = FakeLifecycleWallet.opened(CoinType.monero);
  wallet.failNext('getAddress', new NetworkException('busy'));
  wallet.failNext('startSync', new NetworkException('no route'));
  const openWallet = new OpenWallet(wallet);
  await openWallet.start();
  await settle();
  expect(openWallet.state).toMatchObject({ address: null, balance: null });

  wallet.setBalance(5n);
  wallet.emit(SyncedSyncStatus.instance);
  await settle();
  expect(openWallet.state).toEqual(
    openWallet.state.copyWith({ address: 'monero-address', balance: 5n, sync: SyncedSyncStatus.instance }),
  );
});
