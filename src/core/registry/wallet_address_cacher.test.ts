/*
 * Drives the cacher through a real session manager and registry with fake wallets, and checks what
 * ends up in the wallet records. `session.begin` triggers the reads, `emit` plays a finished sync,
 * and `settle` lets pending promises run before the registry is looked at. Warnings are gathered
 * in `log`, because the cacher reports a failed read there and doesn't throw.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { CoinType } from '../coins/coin_type';
import { NetworkException } from '../error/exceptions';
import { WalletSessionManager } from '../session/wallet_session_manager';
import { AppLogger } from '../utils/logger';
import { SyncedSyncStatus } from '../wallet/sync_status';
import { FakeLifecycleWallet } from '../wallet/testing/fake_lifecycle_wallet';
import { WalletAddressCacher } from './wallet_address_cacher';
import { WalletRegistry } from './wallet_registry';

let session: WalletSessionManager;
let registry: WalletRegistry;
let cacher: WalletAddressCacher;
let log: string[];

beforeEach(async () => {
  vi.useFakeTimers();
  log = [];
  AppLogger.init(({ level, message }) => level === 'warning' && log.push(message));
  session = new WalletSessionManager();
  registry = new WalletRegistry(new FakePreferences());
  for (const coin of [CoinType.zcash, CoinType.monero]) {
    // The record's id is the coin's name, and sessions below begin under that id: the cacher
    // passes over a wallet without a record.
    await registry.add({ id: coin.name, coin, displayName: '', createdAt: 0 });
  }
  cacher = new WalletAddressCacher(session, registry);
  cacher.start();
});

afterEach(() => {
  vi.useRealTimers();
  AppLogger.init();
});

/**
 * Moving the fake clock by 0 ms runs promise callbacks and timers that are due, without real
 * waiting.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);
const open = (coin: CoinType) => FakeLifecycleWallet.opened(coin);
const countOf = (wallet: FakeLifecycleWallet, call: string) =>
  wallet.calls.filter(([name]) => name === call).length;

test('the open wallet’s addresses and spendable balance show in its record', async () => {
  const zcash = open(CoinType.zcash);
  zcash.addressesByKind.set('transparent', 't1');
  // Of a total of 9, 7 can be spent, and the record gets the 7.
  zcash.setBalance(9n, undefined, 7n);
  session.begin('zcash', zcash);
  await settle();
  expect(registry.byId('zcash')).toMatchObject({
    receiveAddress: 'zcash-address',
    swapPayoutAddress: 't1',
    balanceAtomic: 7n,
  });

  zcash.setBalance(8n);
  zcash.emit(SyncedSyncStatus.instance);
  await settle();
  expect(registry.byId('zcash')?.balanceAtomic).toBe(8n);

  session.begin('monero', open(CoinType.monero));
  await settle();
  // Monero's payout address equals its receive address, so it isn't stored a second time.
  expect(registry.byId('monero')).toMatchObject({
    receiveAddress: 'monero-address',
    swapPayoutAddress: null,
  });
});

test('an address that the wallet learns from its first node is recorded then', async () => {
  const monero = open(CoinType.monero);
  // The failed read clears `#cachingId` and the record still has no address, so the next finished
  // sync starts the read again.
  monero.failNext('getAddress', new NetworkException('no node has told yet'), 1);
  session.begin('monero', monero);
  await settle();
  expect(registry.byId('monero')?.receiveAddress).toBe(null);
  monero.emit(SyncedSyncStatus.instance);
  await settle();
  expect(registry.byId('monero')?.receiveAddress).toBe('monero-address');
});

test('an empty wallet has an unknown balance until it has looked, and one that was used keeps its last', async () => {
  await registry.setBalance('zcash', 5n);
  for (const [coin, before] of [
    [CoinType.monero, null],
    [CoinType.zcash, 5n],
  ] as const) {
    const wallet = open(coin);
    session.begin(coin.name, wallet);
    await settle();
    // Zero before a sync may only mean that the wallet hasn't looked, so null stays null and 5
    // stays 5. After the sync, zero is a real answer and replaces both.
    expect(registry.byId(coin.name)?.balanceAtomic).toBe(before);
    wallet.emit(SyncedSyncStatus.instance);
    await settle();
    expect(registry.byId(coin.name)?.balanceAtomic).toBe(0n);
  }
});

test('one balance is read at a time, and none during a restore scan', async () => {
  const wallet = open(CoinType.monero);
  wallet.isRestoreScanActive = true;
  session.begin('monero', wallet);
  await settle();
  expect(countOf(wallet, 'getBalances')).toBe(0);

  // The first sync's read is held open, so the second sync finds `#isReadingBalance` set and is
  // dropped, not queued.
  const reading = wallet.holdNext('getBalances');
  wallet.emit(SyncedSyncStatus.instance);
  wallet.emit(SyncedSyncStatus.instance);
  await settle();
  expect(countOf(wallet, 'getBalances')).toBe(1);
  // A failed read must release the flag too, or no later sync could read the balance.
  reading.reject(new Error('busy'));
  await settle();
  wallet.emit(SyncedSyncStatus.instance);
  await settle();
  expect(countOf(wallet, 'getBalances')).toBe(2);
  expect(log).toEqual(['WalletAddressCacher: could not cache balance for "monero".']);
});

test('an answer that comes after the wallet was left changes nothing', async () => {
  const wallet = open(CoinType.monero);
  const held = [wallet.holdNext('getAddress'), wallet.holdNext('getBalances')];
  const before = registry.byId('monero');
  session.begin('monero', wallet);
  // Locking while both reads are held makes `#isOpen` false by the time their answers come.
  session.lock();
  await cacher.resetForProfile();
  for (const { resolve } of held) {
    resolve();
  }
  await settle();
  // `toBe` compares identity, so even a new record with equal values would fail here.
  expect(registry.byId('monero')).toBe(before);
});

test('an unreadable payout address leaves the receive address in place', async () => {
  const zcash = open(CoinType.zcash);
  zcash.failNext('receiveAddresses', new Error('busy'));
  session.begin('zcash', zcash);
  await settle();
  // The receive address is written before the payout address is asked for, so this failure can't
  // undo it.
  expect(registry.byId('zcash')).toMatchObject({ receiveAddress: 'zcash-address', swapPayoutAddress: null });
  const monero = open(CoinType.monero);
  monero.failNext('getAddress', new Error('not known yet'));
  session.begin('monero', monero);
  await settle();
  expect(log).toEqual([
    'WalletAddressCacher: could not cache the payout address for "zcash".',
    'WalletAddressCacher: could not cache address for "monero".',
  ]);
  // Beginning again with the same wallet reads its address anew, because the failed read left no
  // id in `#cachingId`.
  session.begin('monero', monero);
  await settle();
  expect(registry.byId('monero')?.receiveAddress).toBe('monero-address');
});
