/*
 * Drives the pool actions of a Zcash home through its bloc, then looks at the state and at the
 * calls that reached the wallet. Each test starts from a synced wallet with 200,000 in its
 * transparent pool and a first load behind it. Single wallet calls are held back or made to fail,
 * so that other events can fall in the middle of an action.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { NetworkException } from '#/core/error/exceptions';
import { type Failure, NetworkFailure } from '#/core/error/failures';
import {
  BroadcastUncertainException,
  BroadcastUncertainFailure,
  InsufficientFundsFailure,
  TransactionException,
  TransactionFailure,
} from '#/core/error/transaction_errors';
import { PoolMigrationStatus } from '#/core/wallet/pool_migration';
import { SyncedSyncStatus } from '#/core/wallet/sync_status';
import {
  MigrationStepNotice,
  PoolActionFailedNotice,
  ShieldSubmittedNotice,
} from '../domain/pool_action_notice';
import { ShieldPlan } from '../domain/shield_plan';
import { newHome } from '../testing/new_home';
import type { WalletHomeBloc } from './wallet_home_bloc';
import {
  WalletHomeLoadRequested,
  WalletHomeMigrationStepRequested,
  WalletHomePoolNoticeShown,
  WalletHomeShieldCancelled,
  WalletHomeShieldConfirmed,
  WalletHomeShieldRequested,
  WalletHomeShieldSnoozed,
} from './wallet_home_event';

const day = 24 * 3_600_000;
/**
 * Amount and fee together make up the whole transparent pool: 199,000 + 1,000 = 200,000.
 */
const plan = new ShieldPlan({ amount: 199_000n, fee: 1_000n });

let app: ReturnType<typeof newHome>;
let home: WalletHomeBloc;

beforeEach(async () => {
  // Comes before the home is made, so that the timers it starts are fake ones too.
  vi.useFakeTimers();
  app = newHome(CoinType.zcash);
  app.wallet.pools = new Map([['transparent', 200_000n]]);
  app.wallet.emit(SyncedSyncStatus.instance);
  home = app.open();
  await send(new WalletHomeLoadRequested());
});
afterEach(() => void vi.useRealTimers());

/**
 * Adds all events before anything is awaited, so two events in one call meet while the first is
 * still being handled. Without events it only lets pending work finish.
 */
async function send(...events: Parameters<WalletHomeBloc['add']>[0][]): Promise<void> {
  for (const event of events) {
    home.add(event);
  }
  await vi.advanceTimersByTimeAsync(0);
}

/**
 * The calls that settle a staged shield, in the order in which they reached the wallet.
 */
const endings = () => app.wallet.calls.filter(([name]) => name === 'commit' || name === 'discard');
const failed = (failure: Failure) => new PoolActionFailedNotice({ failure });

test('the smallest amount worth a shield is offered, and not for a week after "Later"', async () => {
  expect(home.state.offersShield).toBe(true);
  await send(new WalletHomeShieldSnoozed());
  expect(home.state).toMatchObject({ canShield: true, offersShield: false });
  // The app's clock is moved separately from the timers: it decides whether the week is over,
  // while the 15 seconds give the home time to read its pools again. One millisecond short of 7
  // days the snooze still holds.
  app.clock.advance(7 * day - 1);
  await vi.advanceTimersByTimeAsync(15_000);
  expect(home.state.offersShield).toBe(false);
  app.clock.advance(1);
  await vi.advanceTimersByTimeAsync(15_000);
  expect(home.state.offersShield).toBe(true);
  // Now the amount itself is too small: canShield goes false, where the snooze had only silenced
  // the offer.
  app.wallet.pools = new Map([['transparent', 99_999n]]);
  await vi.advanceTimersByTimeAsync(15_000);
  expect(home.state.canShield).toBe(false);
});

test('a shield is prepared once, confirmed and told once', async () => {
  // Nothing is staged yet, so a confirmation must not reach the wallet.
  await send(new WalletHomeShieldConfirmed());
  expect(endings()).toEqual([]);
  const staging = app.wallet.holdNext('stageShield');
  // The second request arrives while the held staging keeps poolActionBusy true, and is dropped.
  await send(new WalletHomeShieldRequested(), new WalletHomeShieldRequested());
  expect(home.state).toMatchObject({ poolActionBusy: true, shieldPlan: null });
  staging.resolve();
  await send();
  expect(home.state).toMatchObject({ poolActionBusy: false, shieldPlan: plan });

  // The wallet was asked before the shield left, and answers after.
  const reading = app.wallet.holdNext('migrationStatus');
  // Starts a pool read that has already been given the old 200,000 when it stops at the held
  // migrationStatus. Once the shield is sent, that reading is stale.
  await vi.advanceTimersByTimeAsync(15_000);
  await send(new WalletHomeShieldConfirmed(), new WalletHomeShieldConfirmed());
  app.wallet.pools = new Map();
  expect(home.state).toMatchObject({
    poolActionBusy: false,
    shieldPlan: null,
    canShield: false,
    poolNotice: new ShieldSubmittedNotice({ amount: plan.amount }),
  });
  // Collects each canShield that is emitted, as a look at the last state alone would miss an offer
  // that flashed up and went.
  const offers: boolean[] = [];
  home.stream.listen(({ canShield }) => offers.push(canShield));
  reading.resolve();
  await send(new WalletHomePoolNoticeShown());
  expect(home.state.poolNotice).toBeNull();
  expect(offers).not.toContain(true);
  expect(endings()).toEqual([['commit', 'pending-1']]);
});

// Each row drops a staged shield in another way, and each must lead to exactly one discard of it
// and no commit.
test.each<[string, () => void | Promise<void>]>([
  ['the user says no', () => send(new WalletHomeShieldCancelled())],
  ['another takes its place', () => send(new WalletHomeShieldRequested())],
  ['a migration step follows', () => send(new WalletHomeMigrationStepRequested())],
  ['the home goes', () => home.close()],
  ['the app locks', () => app.sessions.lock()],
])('a shield that is not sent sets its funds free when %s', async (_, end) => {
  await send(new WalletHomeShieldRequested());
  await end();
  await send();
  expect(endings()).toEqual([['discard', 'pending-1']]);
  // The order counts as well: when the home goes or the app locks, the discard has to come before
  // the wallet's close.
  const [firstEnd] = app.wallet.calls.filter(([name]) => name === 'discard' || name === 'close');
  expect(firstEnd, 'a closed wallet could not do it').toEqual(['discard', 'pending-1']);
});

// Here the close overtakes the staging, so at that time there is nothing to discard yet. The late
// result must be given back when it arrives, or its funds would stay reserved.
test('a shield that is ready only when the home has gone is set free too', async () => {
  const staging = app.wallet.holdNext('stageShield');
  await send(new WalletHomeShieldRequested());
  home.close();
  staging.resolve();
  await send();
  expect(endings()).toEqual([['discard', 'pending-1']]);
});

// The last column tells whether the funds may be used again. After an uncertain broadcast the
// transaction may be on its way, so no discard is expected and the pool counts as empty.
test.each<[string, Error, Failure, boolean]>([
  ['was refused', new NetworkException('no route'), new NetworkFailure('no route'), true],
  ['broke', new Error('boom'), new TransactionFailure('Could not complete: Error: boom'), true],
  ['may have left', new BroadcastUncertainException('late'), new BroadcastUncertainFailure('late'), false],
])('a shield that %s is told as that', async (_, error, failure, isFree) => {
  await send(new WalletHomeShieldRequested());
  app.wallet.failNext('commit', error);
  app.wallet.pools = new Map([['transparent', isFree ? 200_000n : 0n]]);
  await send(new WalletHomeShieldConfirmed());
  const told = { poolActionBusy: false, poolNotice: failed(failure), canShield: isFree };
  expect(home.state).toMatchObject(told);
  expect(endings()).toEqual([['commit', 'pending-1'], ...(isFree ? [['discard', 'pending-1']] : [])]);
  // A failed attempt uses up the plan: confirming again finds no transaction, and the count of
  // commits stays at 1.
  await send(new WalletHomeShieldConfirmed());
  expect(endings().filter(([name]) => name === 'commit')).toHaveLength(1);
});

test('a shield that was refused can be tried again as soon as its funds are free', async () => {
  await send(new WalletHomeShieldRequested());
  app.wallet.failNext('commit', new NetworkException('no route'));
  // While the discard is held the pool reads as empty; the 200,000 are back only when it is
  // released. No 15 seconds pass before the last check, so canShield has to come from a read that
  // waited for the release.
  const release = app.wallet.holdNext('discard');
  app.wallet.pools = new Map();
  await send(new WalletHomeShieldConfirmed());
  app.wallet.pools = new Map([['transparent', 200_000n]]);
  release.resolve();
  await send();
  expect(home.state.canShield).toBe(true);
});

test('with nothing to shield there is no plan', async () => {
  app.wallet.pools = new Map();
  // The staging fails, and the failure must reach the user as a notice while the busy flag is
  // cleared.
  await send(new WalletHomeShieldRequested());
  expect(home.state).toMatchObject({
    shieldPlan: null,
    poolActionBusy: false,
    poolNotice: failed(new InsufficientFundsFailure('Nothing to shield')),
  });
});

test('a migration step that worked is told as such, also when the wallet can not say what is left', async () => {
  const before = new PoolMigrationStatus({ notesLeft: 2, progress: 0.5, amountLeft: 7n });
  app.wallet.migration = before;
  app.wallet.migrationStep = { kind: 'migrate', amount: 10n };
  // Lets the home read the status with 2 notes left, which is the value that must survive the
  // failed reading below.
  await vi.advanceTimersByTimeAsync(15_000);
  const notice = new MigrationStepNotice({ result: app.wallet.migrationStep });
  app.wallet.failNext('migrationStatus', new Error('busy'));
  await send(new WalletHomeMigrationStepRequested());
  expect(home.state).toMatchObject({ poolActionBusy: false, poolNotice: notice, migration: before });

  // With a readable status the same step also updates the migration, and the offer ends.
  app.wallet.migration = PoolMigrationStatus.none;
  await send(new WalletHomeMigrationStepRequested());
  expect(home.state).toMatchObject({ poolNotice: notice, offersMigration: false });

  // This time the step itself fails, so a failure is told in place of the step's notice.
  app.wallet.failNext('runMigrationStep', new TransactionException('no'));
  await send(new WalletHomeMigrationStepRequested());
  expect(home.state.poolNotice).toEqual(failed(new TransactionFailure('no')));
});
