/*
 * Drives the bloc with events against a fake repository and real store code over fake preferences.
 * The fake writes down each call in `asked`, so the tests can check which questions were put and
 * in what order. Time is faked as well, which lets minutes of polling pass at once. The answers
 * are variables that a test may change halfway.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  DepositAddress,
  DirectDepositAccount,
  DirectDepositFee,
} from '#/core/direct_deposit/direct_deposit_account';
import { DirectDepositAsset } from '#/core/direct_deposit/direct_deposit_asset';
import { DirectDepositStore } from '#/core/direct_deposit/direct_deposit_store';
import { type Failure, NetworkFailure, ServerFailure } from '#/core/error/failures';
import { fail, ok, type Result } from '#/core/error/result';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { DirectDepositProfile } from '../domain/direct_deposit_profile';
import { DirectDepositBloc } from './direct_deposit_bloc';
import {
  DirectDepositDisableRequested,
  DirectDepositEnableRequested,
  DirectDepositScreenClosed,
  DirectDepositScreenOpened,
  DirectDepositStarted,
} from './direct_deposit_event';

const addressOf = (address: string) => [new DepositAddress({ asset: DirectDepositAsset.btc, address })];
const account = new DirectDepositAccount({
  userId: 'u',
  addresses: addressOf('bc1'),
  fee: DirectDepositFee.usual,
  minSwapUsd: 5,
});
const profile = new DirectDepositProfile({ account, swaps: [] });
/**
 * The same account with another address, so a test can see whether a refresh was taken over.
 */
const moved = profile.copyWith({ account: account.copyWith({ addresses: addressOf('bc2') }) });
const minute = 60_000;

let asked: string[];
let isHealthy: boolean;
let enabled: Result<DirectDepositAccount>;
/**
 * A function, so that a test can also give a promise that stays open.
 */
let refreshed: () => Promise<Result<DirectDepositProfile>>;
let preferences: FakePreferences;
let store: DirectDepositStore;
let bloc: DirectDepositBloc;

/**
 * Blocs opened in one test share the store, as if the app were started again. The fake reads its
 * answers at the time of the call, so changes also reach a bloc that is already open.
 */
function open(): DirectDepositBloc {
  const next = new DirectDepositBloc({
    store,
    repository: {
      async enable() {
        asked.push('enable');
        return enabled;
      },
      async refresh() {
        asked.push('refresh');
        return refreshed();
      },
      async armDetection() {
        asked.push('arm');
        return ok();
      },
      async checkHealth() {
        asked.push('health');
        return isHealthy;
      },
    },
  });
  next.add(new DirectDepositStarted({ zanoAddress: 'Zx', label: 'App' }));
  return next;
}

beforeEach(() => {
  // Has to come before open(), so that the bloc sets its timers on the fake clock.
  vi.useFakeTimers();
  asked = [];
  isHealthy = true;
  enabled = ok(account);
  refreshed = async () => ok(profile);
  preferences = new FakePreferences();
  store = new DirectDepositStore(preferences);
  bloc = open();
});
afterEach(() => {
  bloc.close();
  vi.useRealTimers();
});

/**
 * Even with 0 this lets waiting promises go on, so answers have arrived when it returns.
 */
const settle = (time = 0) => vi.advanceTimersByTimeAsync(time);
async function turnOn(): Promise<void> {
  bloc.add(new DirectDepositEnableRequested());
  await settle();
}
/**
 * The questions of one full round, in order.
 */
const poll = ['health', 'arm', 'refresh'];

test('it is asked for once, and shows again without a question', async () => {
  expect(bloc.state).toMatchObject({ phase: 'disabled', account: null });
  bloc.add(new DirectDepositEnableRequested());
  // The second request comes while the first is under way, and "enable" is still asked just once.
  bloc.add(new DirectDepositEnableRequested());
  expect(bloc.state.phase).toBe('enabling');
  await settle();
  expect([bloc.state.phase, bloc.state.account, asked]).toEqual(['enabled', account, ['enable', ...poll]]);
  asked = [];
  const again = open();
  // Checked without settling: the stored account is there at once.
  expect([again.state.phase, again.state.account, asked.length]).toEqual(['enabled', account, 0]);
  again.close();
});

// The flag tells whether the service counts as down: it does for no connection and for 503, but
// not for 500.
test.each<[Failure, boolean]>([
  [new NetworkFailure('Could not reach Direct Deposit service'), true],
  [new ServerFailure('full', 503), true],
  [new ServerFailure('unknown label', 500), false],
])('a refusal says why: %o', async (failure, serviceDown) => {
  enabled = fail(failure);
  await turnOn();
  expect(bloc.state).toMatchObject({ phase: 'disabled', serviceDown, errorMessage: failure.message });
  // A refusal leaves nothing in the store, and the next success clears both the message and the
  // flag.
  expect(store.readAccount('Zx')).toBeNull();
  enabled = ok(account);
  await turnOn();
  expect(bloc.state).toMatchObject({ phase: 'enabled', serviceDown: false, errorMessage: null });
});

test('while it shows it asks each minute, also after it was turned off and on', async () => {
  await turnOn();
  bloc.add(new DirectDepositScreenOpened());
  // Opening twice must not start a second timer, or the minute below would hold two rounds.
  bloc.add(new DirectDepositScreenOpened());
  await settle();
  asked = [];
  refreshed = async () => ok(moved);
  await settle(minute);
  expect(asked).toEqual(poll);
  expect(store.readAccount('Zx')).toEqual(moved.account);

  bloc.add(new DirectDepositDisableRequested());
  asked = [];
  await settle(2 * minute);
  // While it is off, the open screen asks for health alone, once a minute.
  expect(asked).toEqual(['health', 'health']);
  asked = [];
  await turnOn();
  expect(asked).toEqual(['enable', ...poll]);
  await settle(2 * minute);
  // One round right after turning on and one for each of the two minutes.
  expect(asked).toEqual(['enable', ...poll, ...poll, ...poll]);

  bloc.add(new DirectDepositScreenClosed());
  asked = [];
  await settle(3 * minute);
  expect(asked).toEqual([]);
});

test('a late answer doesn’t turn it on again', async () => {
  await turnOn();
  // Holds the refresh open until after it was turned off.
  const late = Promise.withResolvers<Result<DirectDepositProfile>>();
  refreshed = () => late.promise;
  bloc.add(new DirectDepositScreenOpened());
  await settle();
  bloc.add(new DirectDepositDisableRequested());
  late.resolve(ok(moved));
  await settle();
  // The account is still the old one: the late "bc2" reached neither the state nor the phase.
  expect([store.isEnabled('Zx'), bloc.state.phase, bloc.state.account]).toEqual([false, 'disabled', account]);
});

test('an ill service is told, asked no more than needed, and takes no address away', async () => {
  await turnOn();
  isHealthy = false;
  asked = [];
  bloc.add(new DirectDepositScreenOpened());
  await settle();
  // An ill service ends the round after the first question; arm and refresh aren't asked.
  expect([bloc.state.serviceDown, bloc.state.account, asked]).toEqual([true, account, ['health']]);

  isHealthy = true;
  // A 404 on refresh doesn't count as down, while the 502 below does. The known account stays
  // through both.
  refreshed = async () => fail(new ServerFailure('gone', 404));
  await settle(minute);
  expect(bloc.state).toMatchObject({ serviceDown: false, account });
  refreshed = async () => fail(new ServerFailure('away', 502));
  await settle(minute);
  expect(bloc.state.serviceDown).toBe(true);
  // A successful answer without addresses clears the flag but doesn't replace the account that has
  // one.
  refreshed = async () => ok(profile.copyWith({ account: account.copyWith({ addresses: [] }) }));
  await settle(minute);
  expect(bloc.state).toMatchObject({ serviceDown: false, account });
});

test('on a full disk it works until the app ends', async () => {
  // The bloc already holds this store object, so replacing its methods here still reaches it. Both
  // writes fail, yet the state in memory changes as usual.
  vi.spyOn(store, 'saveAccount').mockRejectedValue(new Error('no space'));
  vi.spyOn(store, 'setEnabled').mockRejectedValue(new Error('no space'));
  await turnOn();
  expect(bloc.state).toMatchObject({ phase: 'enabled', account });
  bloc.add(new DirectDepositDisableRequested());
  await settle();
  expect(bloc.state.phase).toBe('disabled');
});
