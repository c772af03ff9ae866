/*
 * Tests the bloc with promises that are settled by hand, so that the states between an event and
 * its answer can be observed. `unlock` sets up a new promise, adds the event, lets the handler
 * start and only then delivers the result; `enterPin` and `refuse` build on it. Each emitted
 * status is collected to check the order.
 */
import { beforeEach, expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { AuthFailure, type Failure, NoWalletToOpenFailure, WalletFailure } from '#/core/error/failures';
import { fail, ok, type Result } from '#/core/error/result';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { UnlockBloc } from './unlock_bloc';
import {
  UnlockOptionsRequested,
  UnlockWithBiometricsRequested,
  UnlockWithPinRequested,
} from './unlock_event';

/**
 * The stub returns the promise that stands here at the time of the call, so `unlock` has to
 * replace it before adding the event.
 */
let unlocking: PromiseWithResolvers<Result<WalletBase>>;
/**
 * Stays pending until a test resolves it, which makes a late answer possible.
 */
let options: PromiseWithResolvers<Result<boolean>>;
let bloc: UnlockBloc;
let statuses: string[];

beforeEach(() => {
  options = Promise.withResolvers();
  bloc = new UnlockBloc({
    unlockWallet: { call: () => unlocking.promise },
    checkBiometricUnlock: { call: () => options.promise },
    getBiometricKind: { call: async () => 'face' },
  });
  statuses = [];
  // Collects what is emitted from here on; the initial 'prompt' isn't in the list.
  bloc.stream.listen(({ status }) => statuses.push(status));
});

/**
 * A timer fires after the waiting microtasks, so handlers have gone as far as they can by then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve));

async function unlock(
  event: UnlockWithPinRequested | UnlockWithBiometricsRequested,
  result: Result<WalletBase>,
) {
  unlocking = Promise.withResolvers();
  bloc.add(event);
  // Gives the handler time to emit 'unlocking' and wait for the result.
  await settle();
  unlocking.resolve(result);
  await settle();
}
const enterPin = (result: Result<WalletBase>) =>
  unlock(new UnlockWithPinRequested({ pin: '123456' }), result);
const refuse = (failure: Failure) => enterPin(fail(failure));

test('a right PIN unlocks, also when its profile has no wallet', async () => {
  await enterPin(ok(FakeLifecycleWallet.opened(CoinType.zano)));
  expect(statuses).toEqual(['unlocking', 'unlocked']);
  // Having no wallet to open is a failure by type, yet it proves the PIN right and ends in
  // 'unlocked'.
  await refuse(new NoWalletToOpenFailure());
  expect(bloc.state.status).toBe('unlocked');
});

test('each refused PIN is told with its wait, and the next try clears the message first', async () => {
  await refuse(new AuthFailure('Incorrect PIN.', 5_000));
  expect(bloc.state).toMatchObject({ status: 'prompt', errorMessage: 'Incorrect PIN.' });
  // A wait of 5,000 ms reads as 5 whole seconds right after the refusal.
  expect(bloc.state.pinCooldown?.secondsLeft).toBe(5);

  // This failure brings no wait, so the 5 seconds of the previous one must be gone.
  await refuse(new WalletFailure('Failed to unlock wallet: disk full'));
  expect(bloc.state).toMatchObject({
    errorMessage: 'Something went wrong with your wallet. Please try again.',
    pinCooldown: null,
  });
  expect(statuses).toEqual(['unlocking', 'prompt', 'unlocking', 'prompt']);
});

test('a cancelled prompt says nothing, and none opens by itself afterwards', async () => {
  await unlock(new UnlockWithBiometricsRequested(), fail(new AuthFailure('Biometric unlock is off.')));
  expect(bloc.state).toMatchObject({ status: 'prompt', biometricFailed: true, errorMessage: null });
  // `biometricFailed` isn't a one-shot field and therefore survives the PIN attempt.
  await refuse(new AuthFailure('Incorrect PIN.'));
  expect(bloc.state.biometricFailed).toBe(true);
});

test('options that are read late leave the rest as it is', async () => {
  // The options are requested first and answered last, with a refused PIN in between. They must be
  // merged into the state of that later moment, not the one in which reading began.
  bloc.add(new UnlockOptionsRequested());
  await refuse(new AuthFailure('Incorrect PIN.'));
  options.resolve(ok(true));
  await settle();
  expect(bloc.state).toMatchObject({
    biometricChecked: true,
    biometricAvailable: true,
    biometricKind: 'face',
    errorMessage: 'Incorrect PIN.',
  });
});
