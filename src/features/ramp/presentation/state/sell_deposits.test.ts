/*
 * Drives the selling side of the ramp's state holder against a fake wallet, a fake MoonPay and
 * fake time, to show that the coins of a sale leave once at most, and only while the sale still
 * wants them. A stored sale is resumed, which builds a draft and brings the stage to 'ready', and
 * a confirmation then commits that draft. Between these two steps the tests change MoonPay's
 * answer, hold or fail a wallet call, or lock the app. They read the outcome from the state, the
 * wallet's list of calls and the stored order.
 */
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import { NetworkException } from '#/core/error/exceptions';
import { ok } from '#/core/error/result';
import {
  ArrivedPaymentException,
  BroadcastUncertainException,
  InsufficientFundsException,
  OutdatedTransactionException,
  PendingTransactionException,
  RepeatedPaymentException,
} from '#/core/error/transaction_errors';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { loadAddressRules } from '#/features/swap/testing/new_swap';
import type { RampOrder } from '../../domain/ramp_order';
import type { RampOrderRecord } from '../../domain/ramp_order_record';
import { newRamp } from '../../testing/new_ramp';
import { rampOrderAnswer } from '../../testing/ramp_order_answer';
import { sampleRampOrder } from '../../testing/sample_ramp';
import type { RampBloc } from './ramp_bloc';
import { RampDepositConfirmed, RampDepositDismissed, RampDepositResumed, RampStarted } from './ramp_event';

const coin = CoinType.ethereum;
const orderId = 'sale';
const sale = sampleRampOrder(coin, { externalTransactionId: orderId, createdAt: Date.UTC(2026, 0, 1) });

let app: ReturnType<typeof newRamp>;
let answer: Partial<Record<keyof RampOrder, unknown>>;
let address: string;
beforeAll(loadAddressRules);
beforeEach(async () => {
  // Time is faked before the app is built, so that the timers it sets obey app.pass.
  vi.useFakeTimers();
  app = newRamp(coin);
  [answer, address] = [{}, sampleAddresses.ethereum];
  // Both answer and address are read when the call comes, so a test that assigns them anew changes
  // what MoonPay says from the next look on. Another id gets null.
  app.moonPay.order = async (id) => ok(id === orderId ? rampOrderAnswer(sale, address, answer) : null);
  await app.store.upsert(sale);
});
afterEach(() => void vi.useRealTimers());

/**
 * Counts the calls, also those that failed: a refused commit and its repeat make 2.
 */
const commits = () => app.wallet.calls.filter(([name]) => name === 'commit').length;
/**
 * Null means that the sale is stored without a deposit, undefined that this store has no such
 * sale.
 */
const deposit = () => app.store.byId(orderId)?.depositTxId;
const resumed = new RampDepositResumed({ orderId });
const confirmed = new RampDepositConfirmed();

/**
 * Stops where the user would read the draft: it is built, but nothing has been committed. The
 * check in here makes a test fail early if its starting point was never reached.
 */
async function review(): Promise<RampBloc> {
  const ramp = await app.begin('sell');
  await app.send(ramp, resumed);
  expect(ramp.state.depositStage).toBe('ready');
  return ramp;
}

const onDisk = () => app.onDisk().byId(orderId);

test('what the user has confirmed leaves once, and is noted', async () => {
  const ramp = await review();
  // Ether has 18 decimals, so 5 × 10^17 atomic units are half an ether.
  expect(ramp.state.draft).toMatchObject({
    deposit: { address, atomicAmount: 5n * 10n ** 17n, isAddressCompared: false },
    fee: 1000n,
    feeAsset: { ticker: 'ETH' },
  });
  // The commit hangs until it is resolved below, so all the events sent next arrive while the
  // coins are on their way.
  const commit = app.wallet.holdNext('commit');
  // A second tap, a dismissal and another resumption must neither start a second commit nor end
  // the stage 'sending'.
  await app.send(ramp, confirmed, confirmed, new RampDepositDismissed(), resumed);
  expect(ramp.state.depositStage).toBe('sending');
  // Changed while the commit still hangs: the state can only show this balance if it is read again
  // after the sending.
  app.wallet.setBalance(0n);
  commit.resolve();
  await app.pass();
  expect(ramp.state).toMatchObject({
    depositStage: 'none',
    draft: null,
    notice: { kind: 'depositSent', value: 'ETH' },
    balances: new Map(app.wallet.balances),
  });
  expect([commits(), onDisk()?.depositTxId, ramp.state.orders[0]?.depositTxId]).toEqual([1, 'tx-2', 'tx-2']);
  // The sale has its deposit by now, so resuming it builds no draft and the confirmation finds
  // nothing to commit.
  await app.send(ramp, resumed, confirmed);
  expect([ramp.state.depositStage, commits()]).toEqual(['none', 1]);
});

// No error means that the commit succeeds. The last column is the stage after the sale is resumed
// in a new session: only a clear refusal makes it payable again, while silence counts as possibly
// paid.
test.each<[string, Error | null, 'ready' | 'none']>([
  ['leave', null, 'none'],
  ['are refused', new NetworkException('offline'), 'ready'],
  ['get no answer', new BroadcastUncertainException('silence', 'tx'), 'none'],
])('when the app locks while the coins %s, the next opening knows', async (_, error, stage) => {
  const ramp = await review();
  const commit = app.wallet.holdNext('commit');
  await app.send(ramp, confirmed);
  app.sessions.lock();
  await app.pass();
  error ? commit.reject(error) : commit.resolve();
  await app.pass();

  // The new wallet shares only the standings of the old one. From them and from the stored order
  // the next session has to learn what became of the payment.
  const wallet = FakeLifecycleWallet.opened(coin);
  wallet.standings = app.wallet.standings;
  app.sessions.begin('wallet', wallet);
  const next = app.open();
  await app.send(next, new RampStarted({ flow: 'sell', assetId: null }), resumed);
  expect(next.state.depositStage).toBe(stage);
});

test('when the app locks before anything leaves, the sale can still be paid', async () => {
  const ramp = await review();
  // Added without waiting, unlike with app.send, so that the lock comes before the confirmation
  // has got as far as the commit.
  ramp.add(confirmed);
  app.sessions.lock();
  await app.pass();
  expect([commits(), onDisk()?.awaitsDeposit]).toEqual([0, true]);
});

// Each change is made after the draft was built from the old answer. The sale is for 0.5, so a
// cryptoAmount of 5 no longer fits it.
test.each<[string, () => void, object]>([
  ['has ended', () => (answer = { state: 'failed' }), { state: 'failed' }],
  ['was paid', () => (answer = { depositHash: 'tx' }), { state: 'awaitingDeposit' }],
  ['wants another amount', () => (answer = { cryptoAmount: 5 }), { mismatch: 'amount' }],
  ['has another address', () => (address = `0x${'1'.repeat(40)}`), { mismatch: 'address' }],
])('a sale that %s while its deposit waited gets no coins', async (_, change, failure) => {
  const ramp = await review();
  change();
  // One millisecond more than a minute. The test after this one covers a shorter wait.
  await app.pass(60_001);
  await app.send(ramp, confirmed);
  expect(ramp.state).toMatchObject({
    depositStage: 'none',
    draft: null,
    notice: { kind: 'failure', failure },
  });
  // The draft is given back to the wallet, and no commit stands beside that in the list.
  expect(app.wallet.calls.filter(([name]) => name === 'commit' || name === 'discard')).toEqual([
    ['discard', 'pending-1'],
  ]);
  expect(deposit()).toBeNull();
});

test('nor does one of whose end the app has heard within the minute', async () => {
  const ramp = await review();
  answer = { state: 'failed' };
  // Long enough for the app to look at the order again. The draft stays on show, and the refusal
  // comes with the confirmation.
  await app.pass(15_000);
  expect(ramp.state.depositStage).toBe('ready');
  await app.send(ramp, confirmed);
  expect([commits(), ramp.state.notice?.failure]).toMatchObject([0, { state: 'failed' }]);
});

test('what was paid from another screen meanwhile isn’t paid again', async () => {
  // Two state holders have a draft each before either confirms, so the second can't know of the
  // payment from its own draft.
  const [first, second] = [await review(), await review()];
  await app.send(first, confirmed);
  await app.send(second, confirmed);
  expect([commits(), second.state.notice?.failure?.message]).toEqual([
    1,
    'The coins of this sell were sent before',
  ]);
});

test('a deposit that was given up while it was built never takes the place of the next one', async () => {
  const other = sale.copyWith({ externalTransactionId: 'other', amount: '0.7' });
  await app.store.upsert(other);
  app.moonPay.order = async (id) => ok(rampOrderAnswer(id === orderId ? sale : other, address));
  const ramp = await app.begin('sell');
  // Holds up the building of the first deposit only. The one for the other sale asks later and
  // gets its fees at once.
  const fees = app.wallet.holdNext('estimateFeeRates');
  await app.send(ramp, resumed, new RampDepositDismissed(), new RampDepositResumed({ orderId: 'other' }));
  // Taken before the first build goes on, so this is the draft of the other sale. If the late
  // build replaced it, the commit below would name another pending id.
  const { draft } = ramp.state;
  fees.resolve();
  await app.pass();
  await app.send(ramp, confirmed);
  expect(app.wallet.calls.filter(([name]) => name === 'commit')).toEqual([['commit', draft?.pending?.id]]);
  expect([deposit(), app.store.byId('other')?.depositTxId]).toEqual([null, 'tx-2']);
});

test('what MoonPay’s page said without an address still has to fit when the sale is resumed', async () => {
  // Only a tag was kept from the page, no address. It is still compared with the order, and the
  // difference prevents a draft.
  await app.store.upsert(sale.copyWith({ returnedDepositTag: '7' }));
  const ramp = await app.begin('sell');
  await app.send(ramp, resumed);
  expect(ramp.state).toMatchObject({ depositStage: 'none', notice: { failure: { mismatch: 'tag' } } });
});

test('a sale that does not match is not offered again, until MoonPay has made a new price', async () => {
  answer = { cryptoAmount: 5 };
  const ramp = await app.begin('sell');
  await app.send(ramp, resumed);
  expect(ramp.state).toMatchObject({ bannerOrder: null, notice: { failure: { mismatch: 'amount' } } });
  // The right amount alone doesn't help: the mismatch was stored with the order and outlasts the
  // next look at it.
  answer = {};
  await app.pass(15_000);
  await app.send(ramp, resumed);
  expect([ramp.state.depositStage, onDisk()?.depositMismatch]).toEqual(['none', true]);
  // The order has to be seen with a new price pending and then waiting again. Each state gets its
  // own 15 seconds, so that neither is skipped.
  for (const state of ['requoteRequired', 'awaitingDeposit']) {
    answer = { state };
    await app.pass(15_000);
  }
  await app.send(ramp, resumed);
  expect(ramp.state.depositStage).toBe('ready');
});

test('what still stands after hours leaves', async () => {
  const ramp = await review();
  // Three hours are 10,800,000 ms. Age alone doesn't spoil a draft if MoonPay's answer is still
  // the same.
  await app.pass(3 * 3_600_000);
  await app.send(ramp, confirmed);
  expect(deposit()).toBe('tx-2');
});

test.each<[string, Error, string]>([
  ['may have left', new BroadcastUncertainException('silence'), 'depositUncertain'],
  ['may have left by hand', new RepeatedPaymentException('still open'), 'failure'],
  ['has left before', new ArrivedPaymentException('tx-before'), 'depositSent'],
  ['is outdated', new OutdatedTransactionException('old'), 'failure'],
  ['waits for another payment', new PendingTransactionException('nonce'), 'failure'],
])('a deposit that %s is not offered for another tap', async (_, error, kind) => {
  const ramp = await review();
  app.wallet.failNext('commit', error);
  await app.send(ramp, confirmed);
  expect(ramp.state).toMatchObject({ depositStage: 'none', notice: { kind } });
  // Where the coins have left or may have left, the order no longer waits for them. After the
  // errors with the notice 'failure' it still does, though the draft is gone in all five cases.
  expect(ramp.state.bannerOrder?.awaitsDeposit ?? false).toBe(kind === 'failure');
});

test('a deposit that nobody has answered is known also after the wallet has forgotten it', async () => {
  const ramp = await app.begin('sell');
  // The wallet knows of a payment under the key of this sale, though no deposit was made through
  // this screen.
  app.wallet.standings.set(sale.paymentKey, { kind: 'leaving', txId: 'tx' });
  await app.pass(15_000);
  // From here on only the stored order can tell that there was a deposit, so it must have been
  // noted during the 15 seconds.
  app.wallet.standings.clear();
  await app.send(ramp, resumed);
  expect([ramp.state.depositStage, onDisk()?.hasDeposit]).toEqual(['none', true]);
});

test('what is refused after a long wait can be sent again, though the order was looked at meanwhile', async () => {
  const ramp = await review();
  const commit = app.wallet.holdNext('commit');
  await app.send(ramp, confirmed);
  await app.pass(15_000);
  // The look at the order finds a commit without an outcome and marks it as uncertain. The refusal
  // that follows has to take this mark away again, or the sale could never be paid.
  expect(ramp.state.orders[0]?.depositUncertain).toBe(true);
  commit.reject(new NetworkException('offline'));
  await app.pass();
  expect([ramp.state.depositStage, onDisk()?.awaitsDeposit]).toEqual(['ready', true]);
});

test('also when the wallet says so before it builds the payment', async () => {
  const ramp = await app.begin('sell');
  // The error comes before there is a draft, and the transaction id it carries is stored as that
  // of the deposit.
  app.wallet.failNext('buildRatePricedTransfer', new ArrivedPaymentException('tx-before'));
  await app.send(ramp, resumed);
  expect(ramp.state).toMatchObject({ depositStage: 'none', notice: { kind: 'depositSent' } });
  expect(deposit()).toBe('tx-before');
});

test('a wallet that fees have made too poor meanwhile pays later, and nobody is told to sell less', async () => {
  const ramp = await app.begin('sell');
  // Fails once only, so the second resumption below gets its draft and pays.
  app.wallet.failNext('buildRatePricedTransfer', new InsufficientFundsException('short'));
  await app.send(ramp, resumed);
  expect(ramp.state.notice?.failure?.words).toContain('when fees are lower');
  await app.send(ramp, resumed, confirmed);
  expect(deposit()).toBe('tx-2');
});

test('what was refused can be sent again, and what is given up is freed', async () => {
  const ramp = await review();
  app.wallet.failNext('commit', new NetworkException('offline'));
  await app.send(ramp, confirmed);
  // After a refusal the same draft stays open with the reason beside it, so another tap can send
  // it.
  expect(ramp.state).toMatchObject({ depositStage: 'ready', depositFailure: { message: 'offline' } });
  expect(onDisk()?.awaitsDeposit).toBe(true);
  await app.send(ramp, new RampDepositDismissed());
  expect([ramp.state.depositStage, app.wallet.calls.at(-1)]).toEqual(['none', ['discard', 'pending-1']]);
  await app.send(ramp, resumed, confirmed);
  expect(commits()).toBe(2);
});

test('the id of a deposit goes to the profile that has paid it, whichever is loaded by then', async () => {
  const ramp = await review();
  const commit = app.wallet.holdNext('commit');
  await app.send(ramp, confirmed);
  const { id: own } = app.profile;
  const other = '0123456789ab';
  app.sessions.lock();
  app.profile.id = other;
  commit.resolve();
  await app.pass();
  // Null in the first place means that the sale is there without an id, in the second that the
  // other profile has no such order. The id waits until its own profile is back.
  expect([deposit(), app.storeOf(other).byId(orderId)]).toEqual([null, null]);
  app.profile.id = own;
  app.profile.publish();
  await app.pass();
  expect([deposit(), app.storeOf(other).byId(orderId)]).toEqual(['tx-2', null]);
});

test.each<[string, Partial<RampOrderRecord>]>([
  ['a paid one', { depositTxId: 'tx' }],
  ['one of another wallet', { walletId: 'other' }],
  ['one in test mode', { environment: 'sandbox' }],
  ['a purchase', { flow: 'buy' }],
  ['one that is over', { state: 'completed' }],
])('no coins leave for %s', async (_, changes) => {
  await app.store.upsert(sale.copyWith(changes));
  const ramp = await app.begin('sell');
  // Stored a second time, so that the changes stand whatever the start of the screen has written
  // to the order.
  await app.store.upsert(sale.copyWith(changes));
  await app.send(ramp, resumed);
  expect(ramp.state.depositStage).toBe('none');
});

test('who leaves the screen while the coins go is told what became of them', async () => {
  const ramp = await review();
  const commit = app.wallet.holdNext('commit');
  await app.send(ramp, confirmed);
  // Closing doesn't stop the commit. Its result can't go into the state any more, so it is told
  // through the app and still stored.
  ramp.close();
  commit.resolve();
  await app.pass();
  expect([app.told, deposit()]).toEqual([['Deposit sent. MoonPay pays out once it confirms.'], 'tx-2']);
});
