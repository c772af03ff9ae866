/*
 * Drives the bloc from the first typed payee to the end of an order, while the test decides what
 * the bridge, the wallet, the disk, the clock and the network answer. A new `app` before each test
 * holds these doubles and collects what was asked of them. A test usually swaps one answer, sends
 * events, lets time pass, and then compares the state with the payments, the notes and the
 * history. `app.pass` lets timers run, while `app.clock.advance` moves the clock alone, as in a
 * sleeping device. Transfers and orders that are held open make room for events in the middle of a
 * payment.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import { NetworkException, ServerException } from '#/core/error/exceptions';
import {
  ArrivedPaymentException,
  BroadcastUncertainException,
  InsufficientFundsException,
  RepeatedPaymentException,
} from '#/core/error/transaction_errors';
import { ProfileId } from '#/core/profile/profile_id';
import { ProviderQuote } from '#/features/swap/domain/quotes/provider_quote';
import { newPrivatePay, orderOf } from '../testing/new_private_pay';
import {
  PrivatePayAmountChanged,
  PrivatePayConfirmed,
  PrivatePayEditRequested,
  PrivatePayPayoutSelected,
  PrivatePayRecipientChanged,
  PrivatePayReset,
  PrivatePayReviewRequested,
  PrivatePayStarted,
} from './private_pay_event';

/**
 * 25 units of a token with six decimals, as "12.5" gives 12_500_000n below.
 */
const asked = 25_000_000n;
/**
 * The price that the bridge double gives for `asked`. Both prices in these tests fit a hundredth
 * of the amount plus 100: 25_000_000 / 100 + 100 = 250_100, and 12_500_000 / 100 + 100 = 125_100.
 */
const cost = 250_100n;
const txId = 'ab'.repeat(32);
/**
 * Names the same payment in the history and in the wallet's standings. It ends in the order's id,
 * "route|1".
 */
const key = 'cross:tindraldollar_bridge:route|1';

let app: ReturnType<typeof newPrivatePay>;
beforeEach(() => {
  // Comes before the app is made, so that timers set while it is built are fake ones, too.
  vi.useFakeTimers();
  app = newPrivatePay();
});
afterEach(() => void vi.useRealTimers());

/**
 * Reads from the profile that is loaded at the moment of the call, so tests that switch profiles
 * have to switch back before they look.
 */
const entry = () => app.history.byId(key);
const decoy = '0123456789ab';
/**
 * For `app.preferences.fail`, which is a function that returns the error for a write, or null to
 * let it through.
 */
const fullDisk = () => new Error('ENOSPC');
/**
 * One smallest unit above `cost`, which is the least rise that has to be noticed.
 */
const dearer = async () => [
  new ProviderQuote({ provider: '', name: '', ok: true, amountTo: asked, amountFrom: cost + 1n }),
];

describe('the price', () => {
  test('is asked once for what was typed in a row, and never for the same amount again', async () => {
    const pay = app.open();
    await app.send(
      pay,
      new PrivatePayRecipientChanged({ input: sampleAddresses.tron }),
      new PrivatePayAmountChanged({ input: '12' }),
    );
    // 300 ms are less than the typing pause of 450 ms, so "12" is never asked for: the next input
    // starts the wait again.
    await app.pass(300);
    await app.send(pay, new PrivatePayAmountChanged({ input: '12.5' }));
    await app.pass(450);
    // "12.50" is other text but the same 12_500_000n, so the price at hand still holds and no
    // second question goes out.
    await app.send(pay, new PrivatePayAmountChanged({ input: '12.50' }));
    await app.pass(450);
    expect(app.asked.quotes.map(({ amountTo }) => amountTo)).toEqual([12_500_000n]);
    expect(pay.state).toMatchObject({ blocker: 'none', currentQuote: { cost: 125_100n } });
  });

  test('that comes late for another token or amount is dropped', async () => {
    const answers = Promise.withResolvers<readonly ProviderQuote[]>();
    app.bridge.quotes = () => answers.promise;
    const pay = app.open();
    await app.send(
      pay,
      new PrivatePayRecipientChanged({ input: sampleAddresses.ethereum }),
      new PrivatePayPayoutSelected({ key: 'USDC:ETH' }),
      new PrivatePayAmountChanged({ input: '25' }),
    );
    await app.pass(450);
    // The question for USDC is already on its way here. Its answer arrives before the typing pause
    // for USDT is over, so a quote in the state could only be the old one.
    await app.send(pay, new PrivatePayPayoutSelected({ key: 'USDT:ETH' }));
    answers.resolve(await dearer());
    await app.pass();
    expect(pay.state).toMatchObject({ quote: null, blocker: 'quoting' });
  });

  // Each limit is tried from both sides: 250_099 is one short of the cost, 10^10 - 1 is one short
  // of the ZANO that is needed, and exactly enough of both is enough.
  test.each([
    [250_099n, 10n ** 12n, 'tdusd'],
    [cost, 10n ** 10n - 1n, 'zano'],
    [cost, 10n ** 10n, 'none'],
  ])('%s tdUSD and %s ZANO: %s', async (tdusdBalance, zanoBalance, blocker) => {
    const pay = await app.review();
    // The blocker follows from the fields of the state, so a copy with other balances is judged
    // anew without any event.
    expect(pay.state.copyWith({ tdusdBalance, zanoBalance }).blocker).toBe(blocker);
  });

  test('can be paid as soon as the change of the last payment is there', async () => {
    // The third argument is the part that can be spent. With 0n the whole balance counts as
    // locked, and the review is not opened although 1_000_000n would cover the cost.
    app.wallet.setBalance(1_000_000n, VerifiedAssets.tdUsd, 0n);
    const pay = await app.review();
    expect(pay.state).toMatchObject({ step: 'form', blocker: 'tdusd', tdusdLocked: 1_000_000n });
    app.wallet.setBalance(1_000_000n, VerifiedAssets.tdUsd);
    // No event asks for the balances here. They are read again because the blocker is still
    // "tdusd" once the price for 26 has come.
    await app.send(pay, new PrivatePayAmountChanged({ input: '26' }));
    await app.pass(450);
    expect(pay.state).toMatchObject({ blocker: 'none', tdusdLocked: 0n });
  });

  test('is asked anew after an outage, and before a review that comes late', async () => {
    const { quotes } = app.bridge;
    app.bridge.quotes = async () => {
      throw new NetworkException('offline');
    };
    const pay = await app.review();
    expect(pay.state).toMatchObject({ step: 'form', blocker: 'quoteFailed' });
    app.bridge.quotes = quotes;
    // The refresh interval also serves as the next try after a failed question, without anything
    // done by the user.
    await app.pass(30_000);
    expect(pay.state).toMatchObject({ blocker: 'none', currentQuote: { cost } });
    app.bridge.quotes = dearer;
    // Going offline asks for nothing. The change to "wifi" does, and the new price is there
    // without waiting for an interval.
    app.connectivity.change('none');
    app.connectivity.change('wifi');
    await app.pass();
    // In the form a higher price just replaces the old one. The notice "priceChanged" is for a
    // review, where somebody has read the old price.
    expect(pay.state).toMatchObject({ notice: 'none', currentQuote: { cost: cost + 1n } });
    app.bridge.quotes = quotes;
    app.clock.advance(30_000); // Timers stand still while the device sleeps.
    // By the clock the price is 30 seconds old, though no timer has fired. The review opens all
    // the same and fetches a new price at once.
    await app.send(pay, new PrivatePayReviewRequested());
    expect(pay.state).toMatchObject({ step: 'review', currentQuote: { cost } });
  });

  test('that rises while the review stands open is told, and the old one can’t be confirmed any more', async () => {
    const pay = await app.review();
    app.bridge.quotes = dearer;
    await app.pass(30_000);
    expect(pay.state).toMatchObject({ notice: 'priceChanged', currentQuote: { cost: cost + 1n } });
    // Carries the cost that was read before the rise. It no longer equals the current quote, so
    // the bloc stops before it opens an order.
    await app.send(pay, new PrivatePayConfirmed({ note: '', cost }));
    expect([app.asked.orders, app.payments]).toEqual([[], []]);
  });
});

describe('a confirmed payment', () => {
  test('leaves once, is written down before, and is followed to its end', async () => {
    const pay = await app.review();
    // Keeps the transfer hanging until `sending.resolve()`, so that the state in the middle of a
    // payment can be looked at.
    const sending = app.wallet.holdNext('submitTransfer');
    await app.confirm(pay);
    // A second tap while the first payment is on its way must not open another order or send
    // another transfer.
    await app.confirm(pay);
    // The entry has to exist while the transfer still hangs. If the app died now, the record would
    // be all that tells of the payment.
    expect(entry()).toMatchObject({
      status: 'waiting',
      kind: 'privatePay',
      depositTxId: '',
      amountTo: asked,
    });
    expect(app.preferences.saved.size).toBeGreaterThan(0);
    // Both would drop the order from the state in the middle of the payment, so the bloc ignores
    // them while `paying` is set.
    await app.send(pay, new PrivatePayEditRequested(), new PrivatePayReset());
    expect(pay.state).toMatchObject({ step: 'review', paying: true });
    sending.resolve();
    await app.pass();
    expect(app.payments).toEqual([
      expect.objectContaining({ amount: cost, destination: orderOf({}).depositAddress }),
    ]);
    expect(pay.state).toMatchObject({ step: 'status', paidCost: cost, isDepositInDoubt: false });
    const sent = pay.state.deposit.txId;
    expect(entry()).toMatchObject({ depositTxId: sent, amountFrom: cost });
    expect(app.notes).toMatchObject([{ saved: { note: 'bill', txId: sent, walletId: 'wallet' } }]);
    app.bridge.status = async () => orderOf({ depositAddress: '' }, 'success');
    // One step of the watch, which asks every 15 seconds in the beginning.
    await app.pass(15_000);
    expect(pay.state).toMatchObject({ isPaid: true, order: { amountTo: asked } });
    expect(entry()?.status).toBe('success');
    // The bridge is told which transaction paid the deposit, so the id has to reach the watch from
    // the payment.
    expect(app.asked.statuses.at(-1)).toMatchObject({ depositHash: sent });
  });

  test('that can’t be written down doesn’t leave', async () => {
    const pay = await app.review();
    // Set before the confirmation, so the first write of the entry fails. Without a record the
    // money stays where it is.
    app.preferences.fail = fullDisk;
    await app.confirm(pay);
    expect(app.payments).toEqual([]);
    expect(pay.state).toMatchObject({ step: 'review', paying: false });
    expect(pay.state.payFailure?.words).toContain('Free some space');
    expect(entry()?.isOpen).toBe(false);
  });

  test('is followed all the same when the disk is full afterwards', async () => {
    const pay = await app.review();
    const sending = app.wallet.holdNext('submitTransfer');
    await app.confirm(pay);
    // Set after the first entry was written, so only later updates fail. The money is gone by
    // then, and a failed write must not end the watch.
    app.preferences.fail = fullDisk;
    sending.resolve();
    app.bridge.status = async () => orderOf({}, 'sending');
    await app.pass();
    app.bridge.status = async () => orderOf({}, 'success');
    await app.pass(15_000);
    expect(pay.state).toMatchObject({ step: 'status', isPaid: true });
  });

  test('that the wallet refuses stands there as cancelled, and the next try pays the same order', async () => {
    const pay = await app.review();
    // Fails just the next transfer. The second confirmation below meets a wallet that pays.
    app.wallet.failNext('submitTransfer', new InsufficientFundsException('not enough'));
    await app.confirm(pay);
    expect([pay.state.step, pay.state.payFailure === null, entry()?.status]).toEqual([
      'review',
      false,
      'cancelled',
    ]);
    // The order outlives the refusal and is used again, so one order is counted for two tries, and
    // its entry goes from "cancelled" back to "waiting".
    await app.confirm(pay);
    expect([app.asked.orders.length, pay.state.step, entry()?.status]).toEqual([1, 'status', 'waiting']);
  });

  test('without an answer is never offered again, until the wallet knows that it has arrived', async () => {
    const pay = await app.review();
    // The wallet can't tell whether the transfer went out. Taking this for a failure could lead to
    // paying twice, so it moves on to the status like a sent one, with the id that the error
    // carries.
    app.wallet.failNext('submitTransfer', new BroadcastUncertainException('timeout', txId));
    await app.confirm(pay);
    expect(pay.state).toMatchObject({ step: 'status', isDepositInDoubt: true });
    expect(entry()).toMatchObject({ status: 'waiting', depositTxId: txId });
    expect(app.notes).toMatchObject([{ saved: { txId, note: 'bill' } }]);
    // Stays without effect, because the step is no longer the review. The one payment counted is
    // the try without an answer.
    await app.confirm(pay);
    expect(app.payments).toHaveLength(1);
    // The wallet's own knowledge settles the doubt, and the watch picks it up with its next step.
    app.wallet.standings.set(key, { kind: 'sent', txId });
    await app.pass(15_000);
    expect(pay.state).toMatchObject({ isDepositInDoubt: false, hasFailed: false });
  });

  test('that the wallet has given up is over, and its user reads that it never left', async () => {
    const pay = await app.review();
    app.wallet.failNext('submitTransfer', new BroadcastUncertainException('timeout', txId));
    await app.confirm(pay);
    // The other way out of the doubt: the wallet is sure that the transfer never left, so the
    // order can't be fulfilled and its entry is closed as expired.
    app.wallet.standings.set(key, { kind: 'unsent', txId: '' });
    await app.pass(15_000);
    expect(pay.state).toMatchObject({ hasFailed: true, deposit: { kind: 'unsent' } });
    expect(entry()?.status).toBe('expired');
  });

  // Here the wallet itself refuses, because an earlier order has paid or may still pay the same
  // bill. The new order already has its entry by then, which is closed as cancelled.
  test.each([
    [new RepeatedPaymentException('still open'), 'Your last payment'],
    [new ArrivedPaymentException(txId, true), 'a payment for this before'],
  ])('of a bill that was paid by an earlier order is stopped: %s', async (error, words) => {
    const pay = await app.review();
    app.wallet.failNext('submitTransfer', error);
    await app.confirm(pay);
    expect(pay.state).toMatchObject({ step: 'review', paying: false });
    expect(pay.state.payFailure?.localizedMessage()).toContain(words);
    expect(entry()).toMatchObject({ status: 'cancelled', depositTxId: '' });
  });

  test('leaves its note in its own profile, also when another is loaded in that moment', async () => {
    const pay = await app.review();
    const sending = app.wallet.holdNext('submitTransfer');
    await app.confirm(pay);
    // Used as a hook and not as a failure: it returns null, so the write succeeds, and the other
    // profile is loaded right after it. The note that follows must still go to the profile that
    // paid.
    app.preferences.fail = () => {
      queueMicrotask(() => {
        app.profile.id = decoy;
      });
      return null;
    };
    sending.resolve();
    await app.pass();
    expect(app.profile.id).toBe(decoy);
    expect(app.notes).toMatchObject([{ profile: ProfileId.real, saved: { note: 'bill' } }]);
  });

  test('whose wallet has closed while the order was opened doesn’t leave', async () => {
    const pay = await app.review();
    const opening = Promise.withResolvers<ReturnType<typeof orderOf>>();
    // Holds back the order and not the transfer, so the session ends before there is anything to
    // pay.
    app.bridge.order = () => opening.promise;
    await app.confirm(pay);
    app.sessions.lock();
    app.profile.id = decoy;
    opening.resolve(orderOf({ amount: cost, amountTo: asked }));
    await app.pass();
    // Looks into the profile that is loaded now. The one that confirmed is checked below, after
    // switching back, as an entry could have landed in either.
    expect([app.payments, app.history.readAll()]).toEqual([[], []]);
    app.profile.id = ProfileId.real;
    expect(app.history.readAll()).toEqual([]);
  });

  test('that is cut short is found again', async () => {
    const pay = await app.review();
    const sending = app.wallet.holdNext('submitTransfer');
    await app.confirm(pay);
    // The transfer is already with the wallet, so unlike above the lock comes too late to stop it.
    // What counts is that the entry was written before.
    app.sessions.lock();
    app.profile.id = decoy;
    sending.resolve();
    await app.pass();
    // The bloc goes on in the profile in which it was opened, and leaves no trace in the one
    // loaded since.
    expect(app.history.readAll()).toEqual([]);
    app.profile.id = ProfileId.real;
    expect(entry()).toMatchObject({ status: 'waiting', orderId: 'route|1' });
  });
});

describe('an order from strangers', () => {
  // Each row spoils one field of an otherwise fitting answer. Even one smallest unit less for the
  // payee, `asked - 1n`, is refused.
  test.each<[Parameters<typeof orderOf>[0], string]>([
    [{ depositExtraId: 'memo' }, 'memo'],
    [{ depositAddress: sampleAddresses.bitcoin }, 'no Zano address'],
    [{ amountTo: asked - 1n }, 'another amount'],
    [{ amount: 0n }, 'no price'],
    [{ status: 'expired' }, 'closed'],
  ])('with a false field gets nothing: %o', async (fields, words) => {
    const pay = await app.review();
    // `fields` comes last in the spread, so that it wins over the fitting values.
    app.bridge.order = async () => orderOf({ amount: cost, amountTo: asked, ...fields });
    await app.confirm(pay);
    expect(pay.state).toMatchObject({ step: 'review', paying: false, order: null });
    expect(pay.state.payFailure?.words).toContain(words);
    // The checks come before the entry is written, so a refused order isn't in the history either.
    expect([app.payments, app.history.readAll()]).toEqual([[], []]);
  });

  test('that asks for more is paid only when the new price was confirmed, and no second one is opened', async () => {
    const pay = await app.review();
    // Two units more than the quote. The order is kept, its price takes the place of the quoted
    // one, and the user has to confirm again.
    app.bridge.order = async () => orderOf({ amount: cost + 2n, amountTo: asked });
    await app.confirm(pay);
    expect(pay.state).toMatchObject({
      notice: 'priceChanged',
      currentQuote: { cost: cost + 2n },
      paying: false,
    });
    // Still names the old cost, 250_100 against 250_102, and is therefore ignored.
    await app.send(pay, new PrivatePayConfirmed({ note: '', cost }));
    expect(app.payments).toEqual([]);
    await app.confirm(pay);
    expect(app.payments).toEqual([expect.objectContaining({ amount: cost + 2n })]);
    expect(app.asked.orders).toHaveLength(1);
  });

  test('whose price ends too soon gets nothing, and a new price is there at once', async () => {
    const pay = await app.review();
    // 119 seconds are already too few to start a payment. The order is dropped, and the next
    // confirmation needs a new one at a new price.
    app.bridge.order = async () =>
      orderOf({ amount: cost, amountTo: asked, expiresAt: app.clock.now() + 119_000 });
    app.bridge.quotes = dearer;
    await app.confirm(pay);
    expect(pay.state).toMatchObject({
      notice: 'priceExpired',
      order: null,
      currentQuote: { cost: cost + 1n },
    });
    expect(app.payments).toEqual([]);
  });

  test.each([new NetworkException('no route'), new ServerException('Closed for today', 400)])(
    'that never came: %s',
    async (error) => {
      const pay = await app.review();
      // Rejects each time and not just once. The user stays in the review and reads the message of
      // the error itself.
      app.bridge.order = () => Promise.reject(error);
      await app.confirm(pay);
      expect(pay.state).toMatchObject({
        step: 'review',
        order: null,
        payFailure: { message: error.message },
      });
    },
  );
});

describe('the watch', () => {
  test('goes on after a lost answer, and asks at once after a sleep', async () => {
    const pay = await app.review();
    app.bridge.status = () => Promise.reject(new NetworkException('no route'));
    await app.confirm(pay);
    expect(pay.state.statusFailure).not.toBeNull();
    app.bridge.status = async () => orderOf({}, 'exchanging');
    // The app sleeps for one whole step of the watch. On its return the question goes out at once,
    // without waiting for the timer that stood still.
    app.lifecycle.moveTo('paused');
    app.clock.advance(15_000); // Timers stood still.
    app.lifecycle.moveTo('resumed');
    await app.pass();
    expect(pay.state).toMatchObject({ statusFailure: null, status: 'exchanging' });
  });

  test('slows down after ten minutes, and ends with “Pay another”', async () => {
    const pay = await app.review();
    await app.confirm(pay);
    for (let minutes = 0; minutes < 10; minutes += 1) {
      for (let quarter = 0; quarter < 4; quarter += 1) {
        await app.pass(15_000);
      }
    }
    const { length } = app.asked.statuses;
    // One question right after the payment and one for each of the 40 quarters of a minute: 10 * 4
    // + 1 = 41.
    expect(length).toBe(41);
    // After ten minutes the step is 60 seconds, so 59 seconds bring no further question.
    await app.pass(59_000);
    expect(app.asked.statuses).toHaveLength(length);
    await app.send(pay, new PrivatePayReset());
    expect(pay.state).toMatchObject({ step: 'form', recipientInput: '', tdusdBalance: 1_000_000n });
    // Time for two slow steps, in which the old order must not be asked about any more.
    await app.pass(120_000);
    expect(app.asked.statuses).toHaveLength(length);
  });
});

test.each([
  ['at once', []],
  ['after the last one is cleared', ['']],
])('what a request has asked for is not paid to the next payee, who comes %s', async (_, between) => {
  const pay = app.open();
  const { bitcoin, tron } = sampleAddresses;
  const enter = (input: string) => app.send(pay, new PrivatePayRecipientChanged({ input }));
  // The first payee comes with an amount of 0.5. That amount belongs to the request and goes with
  // it, also when an empty input lies between the two payees.
  for (const input of [`bitcoin:${bitcoin}?amount=0.5`, ...between, tron]) {
    await enter(input);
  }
  expect(pay.state.amountInput).toBe('');
  // An amount typed by hand is the user's own, so it survives the change of payee.
  await app.send(pay, new PrivatePayAmountChanged({ input: '0.7' }));
  await enter(bitcoin);
  expect(pay.state.amountInput).toBe('0.7');
});

test('a payee on another chain takes another token, and an amount that is too fine for it goes', async () => {
  const pay = app.open();
  await app.send(
    pay,
    new PrivatePayStarted(),
    new PrivatePayRecipientChanged({ input: sampleAddresses.bitcoin }),
    new PrivatePayAmountChanged({ input: '0.12345678' }),
    new PrivatePayPayoutSelected({ key: 'USDC:ETH' }),
  );
  // The choice of USDC on Ethereum had no effect, since the payee is a Bitcoin address.
  expect(pay.state.payout?.key).toBe('BTC:BTC');
  await app.send(pay, new PrivatePayRecipientChanged({ input: sampleAddresses.tron }));
  // 0.12345678 has eight decimals, which suits BTC, but USDT has six here. The amount is cleared
  // and not rounded.
  expect(pay.state).toMatchObject({ payout: { key: 'USDT:TRX' }, amountInput: '', blocker: 'amount' });
  await app.send(pay, new PrivatePayRecipientChanged({ input: sampleAddresses.ethereum }));
  // An Ethereum address can take USDC as well as USDT, so no token is chosen for the user.
  expect(pay.state).toMatchObject({ payout: null, blocker: 'token' });
});
