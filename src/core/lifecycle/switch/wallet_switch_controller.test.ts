/*
 * Drives the switch controller with a real session and registry, but with a switch whose result
 * the test decides. The fake notes each id it is asked for and returns the current promise in
 * switching, which a test settles when it likes. Checks cover three ways for news to travel: the
 * answer of start or reopen, the session's pendingSwitch, and the stream of failures.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { BroadcastStream } from '#/toolkit/stream';
import { CoinType } from '../../coins/coin_type';
import { fail, ok, type Result } from '../../error/result';
import { WalletRegistry } from '../../registry/wallet_registry';
import type { FailedWalletSwitch } from '../../session/failed_wallet_switch';
import { WalletSessionManager } from '../../session/wallet_session_manager';
import { FakeLifecycleWallet } from '../../wallet/testing/fake_lifecycle_wallet';
import { WalletRefusedFailure } from '../wallet_refused_failure';
import { WalletSwitchController } from './wallet_switch_controller';

const notOpened = "Couldn't open that wallet. Please try again.";
const refused = fail(new WalletRefusedFailure('No saved wallet found.'));

let session: WalletSessionManager;
let controller: WalletSwitchController;
let switching: PromiseWithResolvers<Result<void>>;
let asked: string[];
let failures: FailedWalletSwitch[];

beforeEach(async () => {
  vi.useFakeTimers();
  session = new WalletSessionManager();
  session.recordPinEntered(session.lockGeneration);
  const registry = new WalletRegistry(new FakePreferences());
  await registry.add({ id: 'zano_1', coin: CoinType.zano, displayName: 'Zano', createdAt: 1 });
  // The pending restore makes this the wallet whose opening cannot be taken for granted, so start
  // answers "blocking" for it.
  await registry.add({
    id: 'zano_2',
    coin: CoinType.zano,
    displayName: 'Zano 2',
    createdAt: 2,
    restorePending: true,
  });
  switching = Promise.withResolvers();
  asked = [];
  failures = [];
  const stream = new BroadcastStream<FailedWalletSwitch>();
  stream.listen((failure) => failures.push(failure));
  const switchActiveWallet = {
    call: (walletId: string) => {
      asked.push(walletId);
      // Read at call time, so a test can put in a fresh promise for its next switch.
      return switching.promise;
    },
  };
  controller = new WalletSwitchController({ switchActiveWallet, session, registry, failures: stream });
});
afterEach(() => {
  vi.useRealTimers();
});

const settle = () => vi.advanceTimersByTimeAsync(0);

test('a wallet that will surely open is shown at once, and others wait until it did', async () => {
  expect(controller.start('zano_1')).toEqual({ kind: 'optimistic' });
  expect(session.pendingSwitch.value?.walletId).toBe('zano_1');
  // Asking again for the wallet on its way gives the same answer and starts nothing, as the single
  // entry in asked shows.
  expect(controller.start('zano_1')).toEqual({ kind: 'optimistic' });
  expect(controller.start('zano_2')).toEqual({ kind: 'busy' });
  expect(asked).toEqual(['zano_1']);
  switching.resolve(ok());
  await settle();
  expect([session.pendingSwitch.value, failures]).toEqual([null, []]);
  expect(controller.start('zano_2').kind).toBe('blocking');
});

test.each([
  ['an unfinished restore', 'zano_2', () => {}],
  ['an unknown wallet', 'zano_3', () => {}],
  ['an app that was not unlocked with the PIN', 'zano_1', () => session.recordPinCleared()],
])('with %s the caller waits for the result', async (_, walletId, prepare) => {
  prepare();
  const start = controller.start(walletId);
  // Nothing is shown as pending here, so the screen does not move to a wallet that may not open.
  expect(session.pendingSwitch.value).toBeNull();
  expect(controller.start(walletId)).toEqual({ kind: 'busy' });
  switching.resolve(refused);
  // If start were not blocking, the left side would give false and the check would fail.
  expect(start.kind === 'blocking' && (await start.result)).toBe(refused);
  // The caller holds the result itself, so the stream stays silent.
  expect(failures).toEqual([]);
});

test('a failure is told, unless the lock has turned away from that wallet', async () => {
  controller.start('zano_1');
  switching.resolve(refused);
  await settle();
  const told = [{ walletId: 'zano_1', message: 'No saved wallet found.' }];
  expect(failures).toEqual(told);

  // The first promise is settled and would end the second switch at once.
  switching = Promise.withResolvers();
  controller.start('zano_1');
  // The lock drops the interest in this switch: its refusal adds nothing to the one failure told
  // before.
  session.lock();
  switching.resolve(refused);
  await settle();
  expect(failures).toEqual(told);
});

// The first row never settles the promise, so the 75 seconds alone end the switch. In the second,
// the error's own text must give way to the general sentence.
test.each([
  ['takes too long', 75_000, () => {}],
  ['throws', 0, () => switching.reject(new TypeError('x is null'))],
])('a switch that %s counts as failed, and the next one can start', async (_, wait, end) => {
  controller.start('zano_1');
  end();
  await vi.advanceTimersByTimeAsync(wait);
  expect(failures).toEqual([{ walletId: 'zano_1', message: notOpened }]);
  // The answer would be "busy" if the failed switch still held the controller.
  expect(controller.start('zano_1').kind).toBe('optimistic');
});

test('the open wallet is shown while it is opened anew, and its screen hears whether that went well', async () => {
  session.begin('zano_2', FakeLifecycleWallet.opened(CoinType.zano));
  const refusal = controller.reopen('zano_2');
  expect(session.pendingSwitch.value?.walletId).toBe('zano_2');
  // A second reopening during the first is turned down at once, without waiting for it.
  expect(await controller.reopen('zano_2')).toMatchObject({ ok: false });
  switching.resolve(refused);
  expect(await refusal).toBe(refused);
  // The screen that asked gets the refusal from its promise, so it is not told a second time.
  expect([session.pendingSwitch.value, failures]).toEqual([null, []]);

  switching = Promise.withResolvers();
  const failure = controller.reopen('zano_2');
  // The wallet leaves the session while it is being reopened, so the failure now goes to the
  // stream as well as to the caller.
  session.clearForSwitch();
  switching.resolve(refused);
  expect(await failure).toBe(refused);
  await settle();
  expect(failures).toEqual([{ walletId: 'zano_2', message: 'No saved wallet found.' }]);
});
