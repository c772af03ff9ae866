/*
 * Tests how the decoy factory deals with a busy engine, a wallet that takes too long, and a phrase
 * that leads to an unexpected address. The factory runs on a fake wallet and a fake device with
 * real storage and wallet-making classes between them. Fake timers stand in for the waits, so the
 * tests move the clock by hand.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { EngineBusyException } from '#/core/error/exceptions';
import { engineLimitMs } from '#/core/lifecycle/lend/engine_limit_ms';
import { UnseenWallets } from '#/core/lifecycle/unseen/unseen_wallets';
import { SecretGenerator } from '#/core/security/secret_generator';
import { SecureStorage } from '#/core/storage/secure_storage';
import { AppLogger } from '#/core/utils/logger';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { createFakeDevice } from '#/platform/fake_device';
import { DecoyRestoreSpec } from '../domain/decoy_restore_spec';
import { logDuressFailure } from '../domain/log_duress_failure';
import { DecoyFactory } from './decoy_factory';

const decoyId = '0123456789ab';
const spec = {
  walletId: 'zano_1',
  coin: CoinType.zano,
  displayName: 'Savings',
  nameSetByUser: true,
  createdAt: 1,
  active: true,
};

let wallet: FakeLifecycleWallet;
let storage: SecureStorage;
let factory: DecoyFactory;
let warnings: string[];

beforeEach(() => {
  vi.useFakeTimers();
  warnings = [];
  // Collects warnings alone, so a test can compare the complete list of them.
  AppLogger.init(({ level, message }) => level === 'warning' && warnings.push(message));
  wallet = new FakeLifecycleWallet(CoinType.zano);
  const device = createFakeDevice();
  storage = new SecureStorage(device);
  factory = new DecoyFactory({
    lease: { canReleaseEngine: true, isEngineLent: false, withEngineReleased: (body) => body() },
    wallets: new UnseenWallets({
      // Hands out the same fake wallet each time, which lets a test set its failures beforehand
      // and count its calls over several attempts.
      offlineWalletFactory: async () => wallet,
      files: device.files,
      storage,
      secrets: new SecretGenerator(),
      engineIdle: async () => {},
      logFailure: logDuressFailure,
    }),
    files: device.files,
    storage,
    clock: device.clock,
  });
});
// The clock and the logger are global, so both are put back for other tests.
afterEach(() => {
  vi.useRealTimers();
  AppLogger.init();
});

// Three attempts are made in all. After two failures the third succeeds; after three the last
// error reaches the caller.
test.each([
  [2, 'made'],
  [3, 'EngineBusyException'],
])('an engine that is busy %i times: %s', async (times, outcome) => {
  wallet.failNext('generate', new EngineBusyException('busy'), times);
  // Both outcomes become a string before the clock moves, so a rejection has its handler in time.
  const made = factory.create(decoyId, [spec]).then(
    () => 'made',
    (error) => error.constructor.name,
  );
  // One millisecond before four seconds there have been two calls to `generate`. The next
  // millisecond brings the third, which settles the outcome.
  await vi.advanceTimersByTimeAsync(3_999);
  expect(wallet.calls.filter(([name]) => name === 'generate')).toHaveLength(2);
  await vi.advanceTimersByTimeAsync(1);
  expect(await made).toBe(outcome);
});

test('a wallet that was given up gets no password when it ends after all', async () => {
  // Keeps `store` from ending, so that the time limit passes while the wallet is still being
  // written.
  const storing = wallet.holdNext('store');
  // The expectation is attached before the clock moves; otherwise the rejection would come while
  // nothing handles it.
  const made = expect(factory.create(decoyId, [spec])).rejects.toThrow();
  await vi.advanceTimersByTimeAsync(engineLimitMs);
  await made;
  // The late `store` now succeeds, and the remaining timers run. The password must still be
  // absent, or a wallet that the caller was told had failed would have one.
  storing.resolve();
  await vi.runAllTimersAsync();
  expect(await storage.readWalletPassword(spec.walletId)).toBeNull();
});

test('a phrase that belongs to another wallet is told as that alone', async () => {
  const backedUp = new DecoyRestoreSpec({
    coin: CoinType.zano,
    seed: 'phrase',
    passphrase: '',
    displayName: 'Savings',
    nameSetByUser: true,
    createdAt: 1,
    expectedAddress: 'another',
    restoreHeight: null,
    derivation: null,
    fingerprint: 'a',
  });
  // The fake's address differs from `another`, so the wallet is left out of the result and the
  // call doesn't reject.
  expect(await factory.restore(decoyId, [{ walletId: spec.walletId, spec: backedUp }])).toEqual([]);
  // Compares the whole list, so a second, more general warning about the same wallet would fail
  // the test.
  expect(warnings).toEqual([
    'Duress: a zano wallet restored to another address than its backup names; it was not kept.',
  ]);
});
