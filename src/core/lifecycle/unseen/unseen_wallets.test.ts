/*
 * Checks how detached restores deal with a busy engine, a time limit and a lock, over fake wallets
 * and a fake clock. Each test starts its restore without awaiting it, moves the clock, and only
 * then awaits the outcome; awaited at once, it would hang on a timer that nobody moves.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { addressRules } from '../../address/address_rules';
import { CoinType } from '../../coins/coin_type';
import { EngineBusyException } from '../../error/exceptions';
import { FakeLifecycleWallet } from '../../wallet/testing/fake_lifecycle_wallet';
import { DetachedRestoreDone, DetachedRestoreFailed } from '../add/detached_wallet_restorer';
import { engineLimitMs } from '../lend/engine_limit_ms';
import { newWalletLife } from '../testing/new_wallet_life';

const busy = new EngineBusyException('busy');

let app: ReturnType<typeof newWalletLife>;

beforeEach(async () => {
  await addressRules.monero(); // Loading takes no time of the fake clock.
  vi.useFakeTimers();
  app = newWalletLife();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * The number serves as the end of the id and as the time of creation. `expectedAddress` has to be
 * the one the fake wallet gives, or the restore fails as another wallet's.
 */
const restore = (number: number) =>
  app.repository.restoreDetached({
    coin: CoinType.monero,
    walletId: `monero_${number}`,
    seedPhrase: 'secret words',
    passphrase: '',
    displayName: 'Savings',
    nameSetByUser: true,
    createdAt: number,
    expectedAddress: 'monero-address',
    restoreHeight: null,
    derivation: {},
    pin: '123456',
  });

test('a busy engine is waited for, and a wallet that fails for it keeps no other from being restored', async () => {
  // Three attempts are allowed. The first wallet is refused three times and fails; the second is
  // refused twice and gets in on its last attempt.
  app.build.prepare = (wallet, { path }) => wallet.failNext('restore', busy, path.endsWith('1') ? 3 : 2);
  const outcomes = app.repository.withEngineReleased(async () => [await restore(1), await restore(2)]);
  await vi.runAllTimersAsync();
  expect(await outcomes).toEqual([
    new DetachedRestoreFailed({
      reason:
        'The wallet switch is still stopping the previous scan. Your funds are safe. Please try again in a moment.',
    }),
    new DetachedRestoreDone({ walletId: 'monero_2' }),
  ]);
  expect(app.registry.all.map(({ id }) => id)).toEqual(['monero_2']);
});

test('a wallet that was given up while the engine was busy does not enter it later', async () => {
  // Stays open until the test resolves it, which holds the retry between its first and second
  // attempt.
  const idle = Promise.withResolvers<void>();
  const entries = vi.spyOn(FakeLifecycleWallet.prototype, 'restore');
  app.build.engineIdle = idle.promise;
  app.build.prepare = (wallet) => wallet.failNext('restore', busy);
  const outcome = app.repository.withEngineReleased(() => restore(1));
  // The limit passes here, and the wallet is closed. Once `idle` resolves, the waiting retry finds
  // it closed and stops, so `restore` was entered once.
  await vi.advanceTimersByTimeAsync(engineLimitMs);
  idle.resolve();
  await vi.runAllTimersAsync();
  expect(await outcome).toEqual(
    new DetachedRestoreFailed({ reason: 'Restore failed (EngineTimeoutException).' }),
  );
  expect(entries).toHaveBeenCalledTimes(1);
  // Neither a list entry nor a secret is left of the wallet that was given up.
  expect([app.registry.all, app.device.secretStore.secrets.size]).toEqual([[], 0]);
});

test('a lock ends no restore, and is not undone by the PIN that comes with it', async () => {
  app.build.prepare = (wallet) => wallet.delayEach('restore', 1_000);
  const outcome = app.repository.withEngineReleased(() => restore(1));
  // One millisecond before the restore ends, so the lock falls into its middle and the PIN is
  // saved after it.
  await vi.advanceTimersByTimeAsync(999);
  app.session.lock();
  await vi.runAllTimersAsync();
  expect(await outcome).toEqual(new DetachedRestoreDone({ walletId: 'monero_1' }));
  expect([await app.storage.hasPin('primary'), app.session.unlockedWith]).toEqual([true, 'nothing']);
});
