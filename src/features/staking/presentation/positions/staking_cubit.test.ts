/*
 * Runs StakingCubit against a fake wallet under a fake clock and checks both the state it reaches
 * and the calls that arrive at the wallet. Each test begins with a cubit that has already loaded
 * an active, an ended and a settling position, and with an emptied call log, so the asserted lists
 * hold only what the test itself caused. Two tools set the order of events: holdNext keeps a
 * wallet call open until the test resolves or rejects it, and moving the clock fires the follow-up
 * refreshes at 3 and 12 seconds.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { NetworkException } from '#/core/error/exceptions';
import { BroadcastUncertainException, TransactionException } from '#/core/error/transaction_errors';
import { newPayment } from '#/core/payments/testing/new_payment';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { samplePosition, sampleSnapshot } from '../../testing/sample_stakes';
import { StakingCubit } from './staking_cubit';

const active = samplePosition('active');
const ended = samplePosition('ended', { status: 'withdrawable', canUnstake: false });
/**
 * Withdrawable by its status but still settling; it shows that the status alone does not decide
 * between the two builds.
 */
const settling = samplePosition('settling', { status: 'withdrawable', settling: true, canUnstake: false });

let wallet: FakeLifecycleWallet;
let staking: StakingCubit;
let sessions: WalletSessionManager;
let told: string[];
beforeEach(async () => {
  vi.useFakeTimers();
  wallet = FakeLifecycleWallet.opened(CoinType.solana);
  wallet.stakes = sampleSnapshot([active, ended, settling]);
  told = [];
  sessions = new WalletSessionManager();
  sessions.begin('solana_1', wallet);
  staking = new StakingCubit({
    wallet,
    payment: newPayment(sessions, { told }),
    readPrice: async () => 31.5,
  });
  await staking.start();
  // start() has already read the cache and the network. Left in the log, those reads would count
  // in refreshes() and break the exact call lists.
  wallet.calls.length = 0;
});
afterEach(() => {
  staking.close();
  vi.useRealTimers();
});

/**
 * A cached read passes no options, so only calls with `{ refresh: true }` count as asking the
 * network.
 */
const refreshes = () =>
  wallet.calls.filter(([name, options]) => name === 'stakingSnapshot' && options).length;

test('what the wallet knows is there before the network answers, and stays when it fails', async () => {
  // A price that can't be read is swallowed by the cubit: usdPrice stays null and no failure is
  // set.
  const readPrice = () => Promise.reject(new NetworkException(''));
  const again = new StakingCubit({ wallet, payment: newPayment(sessions), readPrice });
  // The two holds are used up in order: the first by the cached read, the second by the network
  // read that start() makes after it.
  const known = wallet.holdNext('stakingSnapshot');
  const answer = wallet.holdNext('stakingSnapshot');
  const started = again.start();
  known.resolve();
  await vi.waitFor(() => expect(again.state).toMatchObject({ snapshot: wallet.stakes, refreshing: true }));
  answer.reject(new NetworkException('no route'));
  await started;
  expect(again.state).toMatchObject({
    snapshot: wallet.stakes,
    refreshing: false,
    refreshFailed: true,
    usdPrice: null,
    failure: null,
  });
  // No hold is left, so this read succeeds and clears the flag that the failed one set.
  await again.refresh();
  expect(again.state.refreshFailed).toBe(false);
  again.close();
});

test('an unstake is built, sent, told, and looked after twice', async () => {
  await staking.prepare(active);
  expect(staking.state.plan).toMatchObject({ withdraws: false, position: active });
  await staking.confirm();
  expect(staking.state).toMatchObject({ submitting: false, plan: null, notice: 'unstakeSent' });
  // The last call is the cached read that followUp() makes at once. It carries no options, which
  // is why refreshes() is still 0 at 2,999 ms.
  expect(wallet.calls.map(([name]) => name)).toEqual(['buildUnstake', 'commit', 'stakingSnapshot']);
  await vi.advanceTimersByTimeAsync(2_999);
  expect(refreshes()).toBe(0);
  await vi.advanceTimersByTimeAsync(1);
  expect(refreshes()).toBe(1);
  // 3,000 ms have passed already; 9,000 more make 12,000, the second delay.
  await vi.advanceTimersByTimeAsync(9_000);
  expect(refreshes()).toBe(2);
});

test('timers that fire together ask the network once, and none after the end', async () => {
  // Two calls set four timers, two for 3 seconds and two for 12. Both early ones call refresh(),
  // and the second gets the promise of the first, which is still open.
  staking.followUp();
  staking.followUp();
  // Set only now, because followUp() has already made its cached reads by the time it returns. An
  // earlier hold would catch one of those instead of the network read.
  const answer = wallet.holdNext('stakingSnapshot');
  await vi.advanceTimersByTimeAsync(3_000);
  expect(refreshes()).toBe(1);
  answer.resolve();
  // Cancels the two timers still waiting for 12 seconds, so the count stays at 1 however far the
  // clock runs.
  staking.close();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(refreshes()).toBe(1);
});

test('only what has ended and settled is withdrawn', async () => {
  await staking.prepare(ended);
  await staking.confirm();
  expect(staking.state.notice).toBe('withdrawalSent');
  // canWithdraw() turns it down, so prepare() builds an unstake although canUnstake is false. It
  // is the view that gives such a position no tap.
  await staking.prepare(settling);
  expect(wallet.calls).toContainEqual(['buildUnstake', 'settling']);
});

test('one position at a time, and none while something is being sent', async () => {
  const building = wallet.holdNext('buildUnstake');
  const first = staking.prepare(active);
  // Returns at once, because `preparing` still holds the address of the first position.
  await staking.prepare(ended);
  expect(staking.state.preparing).toBe('active');
  building.resolve();
  await first;

  const sending = wallet.holdNext('commit');
  const sent = staking.confirm();
  // While `submitting` is true these three calls do nothing: no second build, no second commit,
  // and the plan being sent stays in the state.
  await staking.prepare(ended);
  await staking.confirm();
  staking.dismissPlan();
  expect(staking.state).toMatchObject({ submitting: true, plan: { position: active } });
  sending.resolve();
  await sent;
  expect(wallet.calls.map(([name]) => name)).toEqual(['buildUnstake', 'commit', 'stakingSnapshot']);
});

test('what was built and not sent is given back, whatever ends it', async () => {
  await staking.prepare(active);
  const { plan } = staking.state;
  staking.dismissPlan();
  await staking.prepare(active);
  // The sheet of the first plan may report its end late.
  staking.dismissPlan(plan);
  // Both plans are for the same position. dismissPlan() compares the objects themselves, so the
  // late report for the first leaves the second alone.
  expect(staking.state.plan).not.toBeNull();

  wallet.failNext('commit', new TransactionException('refused'));
  await staking.confirm();
  expect(staking.state).toMatchObject({ plan: null, notice: null, failure: { message: 'refused' } });

  await staking.prepare(active);
  const building = wallet.holdNext('buildUnstake');
  staking.dismissPlan();
  const late = staking.prepare(active);
  // Lets the build reach the wallet, so that close() falls in the middle of it.
  await vi.advanceTimersByTimeAsync(0);
  staking.close();
  building.resolve();
  await late;
  const named = (wanted: string) => wallet.calls.filter(([name]) => name === wanted).length;
  // The four builds end in four ways: dismissed, refused on commit, dismissed again, and finished
  // only after the cubit had closed. Each is matched by one discard.
  expect([named('buildUnstake'), named('discard')]).toEqual([4, 4]);
});

test('a send whose outcome is unclear is looked after as if it had arrived', async () => {
  await staking.prepare(active);
  wallet.failNext('commit', new BroadcastUncertainException('no answer'));
  await staking.confirm();
  await vi.advanceTimersByTimeAsync(12_000);
  expect(refreshes()).toBe(2);
  // confirm() calls payment.discard() after every send, yet none reaches the wallet here: what may
  // have gone out is not given back.
  expect(wallet.calls.map(([name]) => name)).not.toContain('discard');
});

test.each([
  [null, 'Unstake sent'],
  [new NetworkException('no route'), 'No connection. Check your internet and try again.'],
])('whoever leaves the page during the send hears of its end: %s', async (refusal, sentence) => {
  await staking.prepare(active);
  const sending = wallet.holdNext('commit');
  const sent = staking.confirm();
  // close() calls payment.leave() while the commit is held. The result then goes through
  // tellWhoLeft() into `told`.
  staking.close();
  await vi.advanceTimersByTimeAsync(0);
  refusal ? sending.reject(refusal) : sending.resolve();
  await sent;
  expect(told).toEqual([sentence]);
});
