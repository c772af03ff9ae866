import { expect, test } from 'vitest';
import { CoinType } from '../../coins/coin_type';
import { EngineBusyException, NetworkException, WalletClosedException } from '../../error/exceptions';
import { capabilityOf } from '../capability_of';
import { needsScanInterrupt } from '../needs_scan_interrupt';
import { SyncedSyncStatus } from '../sync_status';
import { FakeLifecycleWallet } from './fake_lifecycle_wallet';

test('a wallet has the capabilities of its coin', () => {
  const [zano, bitcoin, solana] = [CoinType.zano, CoinType.bitcoin, CoinType.solana].map((coin) =>
    FakeLifecycleWallet.opened(coin),
  );
  expect(capabilityOf(bitcoin ?? null, 'RatePricedEngineOps')).toBe(bitcoin);
  expect(capabilityOf(zano ?? null, 'RatePricedEngineOps')).toBeNull();
  expect(capabilityOf(bitcoin ?? null, 'TokenDirectoryOps')).toBeNull();
  expect(capabilityOf(solana ?? null, 'StakingOps')).toBe(solana);
  expect(capabilityOf(null, 'WalletEngineOps')).toBeNull();
});

test('a test decides how calls go', async () => {
  const wallet = new FakeLifecycleWallet(CoinType.monero);
  wallet.isEngineBusy = true;
  await expect(wallet.open()).rejects.toThrow(EngineBusyException);
  wallet.isEngineBusy = false;
  await wallet.open();

  wallet.failNext('getAddress', new NetworkException('no route'));
  const held = wallet.holdNext('getAddress');
  await expect(wallet.getAddress()).rejects.toThrow('no route');
  const address = wallet.getAddress();
  wallet.address = 'known by now';
  held.resolve();
  expect(await address).toBe('known by now');

  await wallet.close();
  await expect(wallet.getAddress()).rejects.toThrow(WalletClosedException);
  expect(wallet.calls).toEqual([['open'], ['getAddress'], ['getAddress'], ['close']]);
});

test("only an open Zano wallet's restore scan has to be interrupted", async () => {
  const restored = async (coin: CoinType) => {
    const wallet = new FakeLifecycleWallet(coin);
    await wallet.restore({ seed: 'seed', passphrase: '' });
    return wallet;
  };
  const zano = await restored(CoinType.zano);
  expect(needsScanInterrupt(zano)).toBe(true);
  expect(needsScanInterrupt(await restored(CoinType.monero))).toBe(false);
  zano.emit(SyncedSyncStatus.instance);
  expect(needsScanInterrupt(zano)).toBe(false);
  const closed = await restored(CoinType.zano);
  await closed.close();
  expect(needsScanInterrupt(closed)).toBe(false);
});
