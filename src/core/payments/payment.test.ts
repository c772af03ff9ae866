/*
 * Drives a payment over a fake wallet and checks what leaves, what is written down and what is
 * told later. Commits are held open so that a lock, a switch of profile or a departure can fall
 * between two exact steps. The wallet's list of calls shows the order of building, sending and
 * freeing, while the store of unfinished payments shows whether the next opening has something to
 * tell. Fake timers stand in where reading time matters.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { FakeAppLifecycle } from '#/platform/lifecycle/fake_app_lifecycle';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { CoinType } from '../coins/coin_type';
import { BroadcastUncertainException, TransactionException } from '../error/transaction_errors';
import { ActiveProfile } from '../profile/active_profile';
import { WalletSessionManager } from '../session/wallet_session_manager';
import { FakeLifecycleWallet } from '../wallet/testing/fake_lifecycle_wallet';
import { orderedTransaction } from './ordered_transaction';
import type { Payment } from './payment';
import { newPayment } from './testing/new_payment';
import { UnfinishedPaymentStore } from './unfinished_payment_store';

const walletId = 'solana_1';
const refusal = new TransactionException('refused');
const doubt = new BroadcastUncertainException('no answer', 'tx-in-doubt');

let wallet: FakeLifecycleWallet;
let sessions: WalletSessionManager;
let preferences: FakePreferences;
let profile: ActiveProfile;
let unfinished: UnfinishedPaymentStore;
let payment: Payment;
let told: string[];
let recorded: string[];

beforeEach(() => {
  // Fresh lists have to be there before the payment is opened, because it is handed this very
  // `told`.
  [told, recorded] = [[], []];
  wallet = FakeLifecycleWallet.opened(CoinType.solana);
  sessions = new WalletSessionManager();
  sessions.begin(walletId, wallet);
  preferences = new FakePreferences();
  unfinished = new UnfinishedPaymentStore(preferences);
  profile = new ActiveProfile();
  payment = open();
});

/**
 * Reads the shared variables when called, so a second payment gets the same session manager,
 * preferences and profile as the first.
 */
const open = () => newPayment(sessions, { preferences, profile, told });
const build = (of = payment) => of.build(() => wallet.buildUnstake('stake'));
const record = async (txId: string) => void recorded.push(txId);
const steps = () => wallet.calls.map(([name]) => name);
/** All that needs no answer from outside. */
const pass = () => new Promise((resolve) => setTimeout(resolve));

/**
 * Goes through a change of profile step by step. Notes that wait are tried again when listeners
 * hear of it, so `publish` comes after `endChange`: while the profile is still changing, a new
 * generation doesn't count as loaded.
 */
async function load(id: ActiveProfile['id']): Promise<void> {
  profile.beginChange();
  profile.id = id;
  await pass();
  profile.endChange();
  profile.publish();
  await pass();
}

test('however often it is tapped, it leaves once and is written down once', async () => {
  await build();
  const sending = wallet.holdNext('commit');
  // Both taps come before the commit ends and share one promise. The third, further down, comes
  // after it and still gets the stored outcome, so there is one commit and one note.
  const taps = [payment.send(record), payment.send(record)];
  await pass();
  sending.resolve();
  const outcome = { kind: 'sent', txId: 'tx-2' };
  expect(await Promise.all([...taps, payment.send(record)])).toEqual([outcome, outcome, outcome]);
  expect([steps(), recorded]).toEqual([['buildUnstake', 'commit'], ['tx-2']]);
  expect(unfinished.take(walletId)).toBe(false);
});

test.each<[string, () => void]>([
  ['the app locks', () => sessions.lock()],
  ['another wallet opens', () => sessions.begin('other', FakeLifecycleWallet.opened(CoinType.solana))],
])('when %s between the tap and the signature, nothing leaves, and that is told later', async (_, end) => {
  await build();
  // Not awaited: `send` first notes the payment as unfinished, and the session ends in that gap.
  // The check after it then finds the session closed and never commits.
  const sent = payment.send(record);
  end();
  expect(await sent).toEqual({ kind: 'cutShort' });
  // With the session gone, the discard doesn't wait for the sending, so it reaches the wallet
  // before the close.
  expect(steps(), 'a closed wallet could free nothing').toEqual(['buildUnstake', 'discard', 'close']);
  // Taking the note also clears it, so the second take finds nothing.
  expect([recorded, unfinished.take(walletId), unfinished.take(walletId)]).toEqual([[], true, false]);
});

test('what a lock cuts short is written down at once, and told later', async () => {
  await build();
  const sending = wallet.holdNext('commit');
  const sent = payment.send(record);
  // Lets the send get as far as the held commit, so that the lock falls after the point of no
  // return.
  await pass();
  sessions.lock();
  sending.resolve();
  expect(await sent).toEqual({ kind: 'cutShort' });
  expect([recorded, told, unfinished.take(walletId)]).toEqual([['tx-2'], [], true]);
});

// The outcome is `cutShort` in all three rows. Only `isUnsent` tells them apart, and it is true
// for the refusal alone: a missing answer may still mean that the money has left.
test.each([
  ['leaves', null, false],
  ['is refused', refusal, true],
  ['gets no answer', doubt, false],
])('a payment that %s during a lock is known to have left or not', async (_, error, isUnsent) => {
  await build();
  const sending = wallet.holdNext('commit');
  const sent = payment.send(record);
  await pass();
  sessions.lock();
  error ? sending.reject(error) : sending.resolve();
  expect([await sent, payment.isUnsent]).toEqual([{ kind: 'cutShort' }, isUnsent]);
});

test('it is written down in its own profile, also when another one is loaded by then', async () => {
  await build();
  const sending = wallet.holdNext('commit');
  const sent = payment.send(record);
  await pass();
  sessions.lock();
  const { id } = profile;
  await load('0123456789ab');
  sending.resolve();
  // Resolves although the note still waits for its profile, because a closed session doesn't wait
  // for the record.
  await sent;
  expect(recorded).toEqual([]);
  // Yet another profile, fully loaded, must not receive the note either. Only the return of the
  // first id lets it through.
  await load('ba9876543210');
  expect(recorded).toEqual([]);
  await load(id);
  expect(recorded).toEqual(['tx-2']);
});

test('a refused one leaves at the next tap, one in doubt never again', async () => {
  await build();
  wallet.failNext('commit', refusal);
  expect(await payment.send(record)).toEqual({ kind: 'refused', error: refusal });
  expect([recorded, unfinished.take(walletId)]).toEqual([[], false]);

  wallet.failNext('commit', doubt);
  const unclear = { kind: 'unclear', error: doubt };
  // The refusal cleared the stored promise, so this tap commits anew. The doubt keeps its promise,
  // so the next tap gets the same answer without a third commit.
  expect([await payment.send(record), await payment.send(record)]).toEqual([unclear, unclear]);
  payment.discard();
  // Nothing is staged after the discard, so this refusal comes from `send` itself and the wallet
  // isn't called.
  expect(await payment.send(record)).toMatchObject({ kind: 'refused' });
  expect([steps(), recorded]).toEqual([['buildUnstake', 'commit', 'commit'], ['tx-in-doubt']]);
});

// A doubt counts as read after 5,000 ms in an open session. A lock at 0 ms comes before that, and
// the timer that fires later finds the session closed and leaves the note in place.
test.each([
  ['at once', 0, true],
  ['when it was read', 5_000, false],
])('a doubt is told again after a session that ends %s', async (_, readMs, isToldAgain) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  await build();
  wallet.failNext('commit', doubt);
  expect(await payment.send()).toEqual({ kind: 'unclear', error: doubt });
  await vi.advanceTimersByTimeAsync(readMs);
  sessions.lock();
  await vi.advanceTimersByTimeAsync(5_000);
  expect(unfinished.take(walletId)).toBe(isToldAgain);
});

test.each([
  ['locked', true],
  ['open', false],
])(
  'who went to another app before the payment ended, and finds this one %s, is told',
  async (_, isLocked) => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    const lifecycle = new FakeAppLifecycle();
    payment = newPayment(sessions, { lifecycle, preferences });
    await build();
    lifecycle.moveTo('paused');
    expect(await payment.send()).toMatchObject({ kind: 'sent' });
    // Two minutes away count for nothing: the reading time starts when the app is back in sight. A
    // lock right after the return therefore keeps the note, while five seconds in the open app
    // clear it.
    await vi.advanceTimersByTimeAsync(120_000);
    lifecycle.moveTo('resumed');
    if (isLocked) {
      sessions.lock();
    }
    await vi.advanceTimersByTimeAsync(5_000);
    expect(unfinished.take(walletId)).toBe(isLocked);
  },
);

// Plain errors are judged by their text, and only one that looks like a timeout leaves a doubt.
test('an engine that runs out of time may have sent it, one that is broken has not', async () => {
  const order = async (message: string) => {
    await payment.build(async () => orderedTransaction(() => Promise.reject(new Error(message))));
    return (await payment.send()).kind;
  };
  expect([await order('request timed out'), await order('no such call')]).toEqual(['unclear', 'refused']);
});

test('what is given up while it is built is freed before the next is built', async () => {
  const building = wallet.holdNext('buildUnstake');
  const first = build();
  await pass();
  payment.discard();
  const second = build();
  const third = build();
  await pass();
  building.resolve();
  // The first is built and freed at once, since it was given up during the build. The second is
  // outdated before its turn and never reaches the wallet. Only the third is handed over.
  expect([await first, await second, (await third)?.id]).toEqual([null, null, 'pending-2']);
  expect(steps()).toEqual(['buildUnstake', 'discard', 'buildUnstake']);
});

test('only whoever still wants it hears that it could not be built', async () => {
  // Set for two calls: the first failure is thrown to the caller who still waits, the second is
  // swallowed because the screen has gone.
  wallet.failNext('buildUnstake', refusal, 2);
  await expect(build()).rejects.toBe(refusal);
  const given = build();
  await Promise.resolve();
  payment.leave();
  expect(await given).toBeNull();
});

// Leaving makes the session inactive but doesn't close it, and `send` checks only whether it is
// open. With no pause the screen goes before the commit is reached, with one pause while it is
// held.
test.each([
  ['before it has left', 0],
  ['on its way', 1],
])('who leaves the screen %s has paid all the same, and is told', async (_, pauses) => {
  await build();
  const sending = wallet.holdNext('commit');
  const sent = payment.send(record);
  for (let pause = 0; pause < pauses; pause++) {
    await pass();
  }
  payment.leave();
  await pass();
  sending.resolve();
  expect(await sent).toEqual({ kind: 'sent', txId: 'tx-2' });
  payment.tellWhoLeft('Sent!');
  await pass();
  expect([told, recorded, steps()]).toEqual([['Sent!'], ['tx-2'], ['buildUnstake', 'commit']]);
});

test('what was refused after its screen had gone is freed, and who is still there reads it there', async () => {
  const other = open();
  await build();
  wallet.failNext('commit', refusal);
  const sent = payment.send();
  payment.leave();
  expect(await sent).toEqual({ kind: 'refused', error: refusal });
  await pass();
  // The discard was asked for during the sending, so it waits for the refusal before it frees the
  // coins.
  expect(steps()).toEqual(['buildUnstake', 'commit', 'discard']);
  // This payment's screen was never left, so no snack bar is shown.
  other.tellWhoLeft('Refused');
  expect(told).toEqual([]);
});

test('one of two that end together is still told of when the other was cut short', async () => {
  const other = open();
  await build();
  await build(other);
  await payment.send();
  const sending = wallet.holdNext('commit');
  const sent = other.send();
  await build();
  // Lets the other payment reach the held commit first, so that the next send isn't the one that
  // is held.
  await pass();
  await payment.send();
  sessions.lock();
  sending.resolve();
  // The payment that ended well must not clear the note of the one still on its way.
  expect([await sent, unfinished.take(walletId)]).toEqual([{ kind: 'cutShort' }, true]);
});

// The rejected note is caught and logged, and the outcome stays `sent`, so nobody is led to pay
// twice.
test('notes that could not be written make no payment fail', async () => {
  await build();
  expect(await payment.send(() => Promise.reject(new Error('disk full')))).toMatchObject({ kind: 'sent' });
});
