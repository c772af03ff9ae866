/*
 * Tests how the swap bloc goes from a reviewed swap to an order, its deposit and its end, above
 * all that coins leave at most once and on the reviewed terms. `openReview` brings a fresh swap to
 * the review, and `app.send` and `app.pass` then move events and time along. A test scripts the
 * provider through `app.answers` and the wallet through `failNext` or `holdNext`. It judges by the
 * bloc's state, by `app.asked`, by the wallet's `payments()` and by the history's `entry()`.
 */
import { afterEach, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import { NetworkException } from '#/core/error/exceptions';
import { NetworkFailure, WalletFailure } from '#/core/error/failures';
import { fail, ok, type Result } from '#/core/error/result';
import {
  ArrivedPaymentException,
  BroadcastUncertainException,
  PendingTransactionException,
  RepeatedPaymentException,
} from '#/core/error/transaction_errors';
import { ProfileId } from '#/core/profile/profile_id';
import type { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import { sampleSwap } from '#/core/swaps/testing/sample_swap';
import { SaplingParamsPrerequisite } from '#/core/wallet/send_prerequisite';
import { ProviderOrder } from '../domain/orders/provider_order';
import { loadAddressRules, newSwap } from '../testing/new_swap';
import type { UnifiedSwapBloc } from './unified_swap_bloc';
import {
  UnifiedSwapAmountChanged,
  UnifiedSwapCancelled,
  UnifiedSwapConfirmed,
  UnifiedSwapDepositAmountAccepted,
  UnifiedSwapDepositRetried,
  UnifiedSwapDestinationChanged,
  UnifiedSwapEditRequested,
  UnifiedSwapFlipped,
  UnifiedSwapRateTypeChanged,
  UnifiedSwapRefundChanged,
  UnifiedSwapReset,
  UnifiedSwapReviewRequested,
  UnifiedSwapStatusRefreshed,
} from './unified_swap_event';

const { ethereum, zcash } = CoinType;
const oneEther = 10n ** 18n;

/**
 * Replaced by every `newSwap` that is assigned to it. `payments` and `entry` read it when called,
 * so they speak of the swap that was opened last.
 */
let app: ReturnType<typeof newSwap>;

beforeAll(loadAddressRules);
// The bloc asks for an order's status at intervals; with fake timers `app.pass(15_000)` gets there
// without waiting.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** One ether for bitcoins that go to somebody. */
async function openReview(coin = ethereum, rateType: 'float' | 'fixed' = 'float'): Promise<UnifiedSwapBloc> {
  // The default is one ether at a floating rate. Checking the status at the end makes a broken
  // setup fail here and not as a puzzling result in the test that called it.
  app = newSwap(coin);
  const swap = await app.begin();
  await app.send(swap, new UnifiedSwapRateTypeChanged({ rateType }));
  await app.send(
    swap,
    new UnifiedSwapAmountChanged({ text: '1' }),
    new UnifiedSwapDestinationChanged({ address: sampleAddresses.bitcoin }),
    new UnifiedSwapReviewRequested(),
  );
  expect(swap.state.status).toBe('review');
  return swap;
}

/**
 * An answer of the provider "swift" for its order 1. `fields` are spread last and so can replace
 * any of these.
 */
const answerOf = (status: SwapOrderStatus, fields: Partial<ProviderOrder> = {}) =>
  ok(new ProviderOrder({ provider: 'swift', id: '1', status, ...fields }));
/**
 * The wallet records its other calls as well, such as `discard`; only these move coins.
 */
const payments = () => app.wallet.calls.filter(([name]) => name === 'submitTransfer');
/**
 * The first entry of the history, or undefined while it is empty.
 */
const entry = () => app.history.readAll()[0];

describe('a provider swaps what the wallet pays', () => {
  test('the deposit leaves once, and its order is followed to the end', async () => {
    const swap = await openReview();
    // Added without waiting, because the status must be "confirming" before `add` returns. Were
    // there a gap, a second press could start a second payment.
    swap.add(new UnifiedSwapConfirmed());
    expect(swap.state).toMatchObject({ status: 'confirming', isUnderWay: true });
    // All four come while the swap is under way and must change nothing: below there is one order,
    // for one ether and not for five, and one payment.
    swap.add(new UnifiedSwapConfirmed());
    swap.add(new UnifiedSwapEditRequested());
    swap.add(new UnifiedSwapReset());
    swap.add(new UnifiedSwapAmountChanged({ text: '5' }));
    await app.pass();
    // The payout goes to the bitcoin address that was entered, a refund to an ethereum address,
    // since ether is what was paid.
    expect(app.asked.orders).toEqual([
      expect.objectContaining({
        amount: oneEther,
        withdrawalAddress: sampleAddresses.bitcoin,
        refundAddress: sampleAddresses.ethereum,
      }),
    ]);
    expect(payments()).toEqual([
      ['submitTransfer', expect.objectContaining({ amount: oneEther, destination: 'deposit-address' })],
    ]);
    expect(swap.state).toMatchObject({ status: 'monitoring', depositTxId: 'tx-1' });
    expect(entry()).toMatchObject({ status: 'waiting', depositTxId: 'tx-1', amountFrom: oneEther });

    // The next question after 15 seconds brings the end of the order, and the amount that really
    // arrived replaces the quoted one in the history.
    app.answers.status = async () => answerOf('success', { payoutHash: 'paid', amountTo: 3n });
    await app.pass(15_000);
    expect(swap.state).toMatchObject({ status: 'completed', order: { payoutHash: 'paid', amountTo: 3n } });
    expect(entry()).toMatchObject({ status: 'success', amountTo: 3n });
    expect(app.asked.statuses.at(-1)).toMatchObject({ depositHash: 'tx-1' });
    // A minute would hold four more intervals of 15 seconds. The count stays as it is, so a
    // completed order is no longer asked about.
    const { length } = app.asked.statuses;
    await app.pass(60_000);
    expect(app.asked.statuses).toHaveLength(length);
  });

  test('a balance that can’t be read is not said to be too small', async () => {
    const swap = await openReview();
    // Only the next reading fails, so the second confirmation below goes through. The failure is
    // the wallet's own, and `quoteError` stays null, as nothing is known to be wrong with the
    // amount.
    app.wallet.failNext('getBalances', new NetworkException('offline'));
    await app.send(swap, new UnifiedSwapConfirmed());
    expect(swap.state).toMatchObject({
      status: 'review',
      failure: expect.any(WalletFailure),
      quoteError: null,
    });
    await app.send(swap, new UnifiedSwapConfirmed());
    expect(swap.state.status).toBe('monitoring');
  });

  test('another wallet never pays, and nobody pays after the app has locked', async () => {
    const swap = await openReview();
    // Left open, this promise holds the swap in "creating" until the test resolves it, which
    // leaves room to change the session in between.
    const order = Promise.withResolvers<Result<ProviderOrder>>();
    app.answers.order = () => order.promise;
    await app.send(swap, new UnifiedSwapConfirmed());
    expect(swap.state.status).toBe('creating');
    // From a second `newSwap` that isn't assigned to `app`. Ten ether make sure that a lack of
    // funds can't be the reason why this wallet doesn't pay.
    const other = newSwap(ethereum).wallet;
    other.setBalance(10n * oneEther);
    app.sessions.begin('other', other);
    order.resolve(answerOf('waiting', { amount: oneEther, depositAddress: 'deposit-address' }));
    await app.pass();
    // No payment by the first wallet, not a single call to the second, and nothing in the history.
    expect([payments(), other.calls, app.history.readAll()]).toEqual([[], [], []]);
  });

  test('what was sent is written down, also when the app locks meanwhile', async () => {
    const swap = await openReview();
    // Here the lock falls after the payment has begun. It can't be called back any more, so its
    // transaction id has to reach the history all the same.
    const sending = app.wallet.holdNext('submitTransfer');
    await app.send(swap, new UnifiedSwapConfirmed());
    app.sessions.lock();
    sending.resolve();
    await app.pass();
    expect(entry()).toMatchObject({ status: 'waiting', depositTxId: 'tx-1' });
  });

  test('another profile never learns of it', async () => {
    const swap = await openReview();
    const order = Promise.withResolvers<Result<ProviderOrder>>();
    app.answers.order = () => order.promise;
    await app.send(swap, new UnifiedSwapConfirmed());
    // The profile changes while the provider is still creating the order. The history is read for
    // the current profile, so it is empty for the new one and shows the order again once the first
    // is back.
    app.profile.id = 'd1';
    order.resolve(answerOf('waiting', { amount: oneEther, depositAddress: 'deposit-address' }));
    await app.pass();
    expect(app.history.readAll()).toEqual([]);
    app.profile.id = ProfileId.real;
    expect(entry()?.status).toBe('waiting');
  });

  // After the first two errors the coins may be on their way, after the third they are not.
  test.each([
    [new BroadcastUncertainException('no answer')],
    [new RepeatedPaymentException('0x1 may still arrive')],
    [new PendingTransactionException('its coins are in use')],
  ])('%s: only what surely hasn’t left can be tried again', async (error) => {
    const swap = await openReview();
    // The wallet must also know of the earlier transaction under this swap's key, which ends in
    // the provider and order id that `answerOf` uses.
    if (error instanceof RepeatedPaymentException) {
      app.wallet.standings.set('cross:swift:1', { kind: 'leaving', txId: '0x1' });
    }
    app.wallet.failNext('submitTransfer', error);
    await app.send(swap, new UnifiedSwapConfirmed());
    const mayHaveLeft = error.constructor !== PendingTransactionException;
    // In doubt, the order is followed and no retry is offered, since a second deposit could pay
    // twice. Only the error that rules out a payment leads to "depositFailed" with a retry.
    expect(swap.state).toMatchObject({
      status: mayHaveLeft ? 'monitoring' : 'depositFailed',
      isDepositInDoubt: mayHaveLeft,
      canRetryDeposit: !mayHaveLeft,
    });
    // A provider that is exchanging must have received the coins, so its answer settles the doubt.
    app.answers.status = async () => answerOf('exchanging');
    await app.pass(15_000);
    expect(swap.state.isDepositInDoubt).toBe(false);
  });

  test.each([false, true])(
    'a deposit that nobody has answered is written down, also when the app locks: %s',
    async (locks) => {
      const swap = await openReview();
      const sending = Promise.withResolvers<void>();
      // Fails only once `sending` is resolved, so the app can lock before the error comes. The
      // error carries the transaction id "tx", and this is the id that must be found in the
      // history.
      vi.spyOn(app.wallet, 'submitTransfer').mockImplementationOnce(async () => {
        await sending.promise;
        throw new BroadcastUncertainException('no answer', 'tx');
      });
      await app.send(swap, new UnifiedSwapConfirmed());
      if (locks) {
        app.sessions.lock();
      }
      sending.resolve();
      await app.pass();
      expect(entry()?.depositTxId).toBe('tx');
    },
  );

  test('a deposit that was sent before, perhaps by hand, counts as sent', async () => {
    const swap = await openReview();
    // An error by type but good news by content: the payment has arrived under 0xa. It is
    // therefore recorded like a deposit just made, without doubt and without another attempt.
    app.wallet.failNext('submitTransfer', new ArrivedPaymentException('0xa'));
    await app.send(swap, new UnifiedSwapConfirmed());
    expect(swap.state).toMatchObject({ status: 'monitoring', depositTxId: '0xa', isDepositInDoubt: false });
    expect(entry()?.depositTxId).toBe('0xa');
  });

  describe('after a refused deposit', () => {
    let swap: UnifiedSwapBloc;
    // Leaves one refused attempt behind. In the tests below a count of 1 in `payments()` thus
    // means that nothing further was sent, and 2 that the retry went out.
    beforeEach(async () => {
      swap = await openReview();
      app.wallet.failNext('submitTransfer', new NetworkException('no route'));
      await app.send(swap, new UnifiedSwapConfirmed());
      expect(swap.state.canRetryDeposit).toBe(true);
    });

    test('the same order is paid', async () => {
      await app.send(swap, new UnifiedSwapDepositRetried());
      expect(payments()).toHaveLength(2);
      expect([app.asked.orders.length, swap.state.status]).toEqual([1, 'monitoring']);
    });

    // Each row has the provider's answer to the retry, then the expected status of the swap and of
    // its order. The order is asked about before it is paid: an expired one ends the swap, one
    // being exchanged is followed, and without an answer both stay as they were.
    test.each([
      [async () => answerOf('expired'), 'completed', 'expired'],
      [async () => answerOf('exchanging'), 'monitoring', 'exchanging'],
      [async () => fail(new NetworkFailure('offline')), 'depositFailed', 'waiting'],
    ] as const)('an order that isn’t waiting any more gets nothing: %#', async (answer, status, order) => {
      app.answers.status = answer;
      await app.send(swap, new UnifiedSwapDepositRetried());
      expect(payments()).toHaveLength(1);
      expect(swap.state).toMatchObject({ status, order: { status: order } });
    });

    test('no later answer redirects the payment', async () => {
      // The answer names another address and an amount of 9, yet the retry pays one ether to the
      // address that the order had at first.
      app.answers.status = async () => answerOf('waiting', { depositAddress: 'elsewhere', amount: 9n });
      await app.send(swap, new UnifiedSwapDepositRetried());
      expect(payments().at(-1)?.[1]).toMatchObject({ destination: 'deposit-address', amount: oneEther });
    });

    test('nor is it paid for less than was reviewed', async () => {
      // The order would now bring one where two were reviewed, so the retry stops before the
      // wallet is asked.
      app.answers.status = async () => answerOf('waiting', { amountTo: oneEther });
      await app.send(swap, new UnifiedSwapDepositRetried());
      expect([payments().length, swap.state.status]).toEqual([1, 'depositFailed']);
    });

    test('“Cancel” stands in the history, and the next swap can begin at once', async () => {
      await app.send(swap, new UnifiedSwapCancelled());
      // The swap lets go of the order and returns to the form, while the history keeps it as
      // cancelled.
      expect([swap.state.status, swap.state.order, entry()?.status]).toEqual(['form', null, 'cancelled']);
    });
  });

  test('an order that asks for another amount is paid only when the user has agreed', async () => {
    const swap = await openReview();
    const more = 2n * oneEther;
    app.answers.order = async () => answerOf('waiting', { amount: more, depositAddress: 'deposit-address' });
    await app.send(swap, new UnifiedSwapConfirmed());
    expect([swap.state.canAcceptDepositAmount, payments()]).toEqual([true, []]);
    // Agreeing to one ether is no consent to the two that the order asks for. Only an event with
    // exactly that amount releases the payment.
    await app.send(swap, new UnifiedSwapDepositAmountAccepted({ amount: oneEther }));
    expect(payments()).toEqual([]);
    await app.send(swap, new UnifiedSwapDepositAmountAccepted({ amount: more }));
    expect(payments()).toEqual([['submitTransfer', expect.objectContaining({ amount: more })]]);
  });

  // Two were quoted. At a fixed rate a single unit less already needs the user's consent. At a
  // floating rate 98 %, that is 1.96, is still paid unasked, whereas 97 %, or 1.94, is not.
  test.each([
    ['fixed', 2n * oneEther, true],
    ['fixed', 2n * oneEther - 1n, false],
    ['float', (2n * oneEther * 98n) / 100n, true],
    ['float', (2n * oneEther * 97n) / 100n, false],
  ] as const)(
    'at a %s rate, an order that brings %s of 2 is paid unasked: %s',
    async (rate, amountTo, isPaid) => {
      const swap = await openReview(ethereum, rate);
      // The amount to pay is the reviewed one, so that only `amountTo` can hold the payment back.
      const order = { amount: oneEther, amountTo, depositAddress: 'deposit-address' };
      app.answers.order = async () => answerOf('waiting', order);
      await app.send(swap, new UnifiedSwapConfirmed());
      // `Number(isPaid)` is 1 or 0, the payments expected. An order that isn't paid must be
      // offered for acceptance, and is paid after it.
      expect([payments().length, swap.state.canAcceptDepositAmount]).toEqual([Number(isPaid), !isPaid]);
      if (!isPaid) {
        await app.send(swap, new UnifiedSwapDepositAmountAccepted({ amount: oneEther }));
        expect([payments().length, swap.state.status]).toEqual([1, 'monitoring']);
      }
    },
  );

  // The reasons in turn: a memo that the deposit can't carry, an order that is over, and one that
  // ends too soon. Only the first has a field to blame, and no row allows a retry, as paying the
  // same order again wouldn't help.
  test.each([
    [{ depositExtraId: 'memo' }, 'depositExtraId'],
    [{ status: 'expired' as const }, undefined],
    [{ expiresAt: Date.UTC(2026, 0, 1) + 119_000 }, undefined],
  ])('an order that the wallet can’t pay in time or in full gets nothing: %o', async (fields, field) => {
    const swap = await openReview();
    app.answers.order = async () =>
      answerOf('waiting', { amount: oneEther, depositAddress: 'deposit-address', ...fields });
    await app.send(swap, new UnifiedSwapConfirmed());
    expect(swap.state).toMatchObject({ status: 'depositFailed', canRetryDeposit: false });
    expect([swap.state.failure && Reflect.get(swap.state.failure, 'field'), payments()]).toEqual([field, []]);
  });

  test('an order that another provider has given the same id stays as it is, paid or not', async () => {
    const swap = await openReview();
    // Shares the order id but comes from the provider "slow". The wallet even reports it as paid,
    // so a lookup by order id alone would take that payment for the new order's and never send the
    // deposit.
    const other = sampleSwap({ walletId: 'wallet', providerId: 'slow', createdAt: 1 });
    await app.history.upsert(other);
    app.wallet.standings.set(other.id, { kind: 'sent', txId: 'of-other' });
    await app.send(swap, new UnifiedSwapConfirmed());
    expect(swap.state).toMatchObject({ status: 'monitoring', depositTxId: 'tx-1' });
    await app.pass(15_000);
    expect(app.history.readAll()).toEqual([expect.objectContaining({ depositTxId: 'tx-1' }), other]);
  });

  test('an order that can’t be stored is not paid, and the user reads why', async () => {
    const swap = await openReview();
    // Storage fails before the order can be written down. Paying it anyway could leave coins under
    // way with no record of where they went, so the order must be stored first.
    app.preferences.fail = () => new Error('ENOSPC');
    await app.send(swap, new UnifiedSwapConfirmed());
    expect(payments()).toEqual([]);
    expect(swap.state).toMatchObject({
      status: 'form',
      quoteError: expect.stringContaining('Free some space'),
    });
    // Not "failed", which would say that coins were sent.
    expect(app.history.readAll()).toMatchObject([{ status: 'cancelled' }]);
  });

  test('a disk that is full later stops nothing', async () => {
    const swap = await openReview();
    // Holding the transfer makes sure that the order is stored and the payment begun before
    // storage fails. From then on the swap must be followed to its end, as the coins are leaving.
    const sending = app.wallet.holdNext('submitTransfer');
    await app.send(swap, new UnifiedSwapConfirmed());
    app.preferences.fail = () => new Error('ENOSPC');
    sending.resolve();
    app.answers.status = async () => answerOf('success');
    await app.pass();
    expect(swap.state.status).toBe('completed');
  });

  test('Sapling notes without their files are told before there is an order', async () => {
    const swap = await openReview(zcash);
    // Found out before the provider is asked, so no order is left behind unpaid. The swap stays at
    // the review with the reason, and the wallet's last call is `discard` and not a payment.
    app.wallet.prerequisite = new SaplingParamsPrerequisite({ reason: 'spendsSaplingNotes' });
    await app.send(swap, new UnifiedSwapConfirmed());
    expect(swap.state.status).toBe('review');
    expect(swap.state.failure?.words).toBe(SaplingParamsPrerequisite.refusal);
    expect(app.asked.orders).toEqual([]);
    expect(app.wallet.calls.at(-1)?.[0]).toBe('discard');
  });
});

test('somebody pays from outside: the order is shown at once, and no answer takes its memo away', async () => {
  app = newSwap(ethereum);
  // What the provider will answer in the end. The first answer differs only in its address, a Tron
  // one for a bitcoin deposit, and is refused with a message that names Bitcoin.
  const deposit = { amount: 1n, depositAddress: sampleAddresses.bitcoin, depositExtraId: 'memo' };
  app.answers.order = async () => answerOf('waiting', { ...deposit, depositAddress: sampleAddresses.tron });
  const swap = await app.begin();
  // Flipping makes bitcoin the paid side, which this ethereum wallet doesn't hold. The user
  // therefore enters a refund address, and the payout goes to the wallet's own ethereum address.
  await app.send(
    swap,
    new UnifiedSwapFlipped(),
    new UnifiedSwapAmountChanged({ text: '1' }),
    new UnifiedSwapRefundChanged({ address: sampleAddresses.bitcoin }),
    new UnifiedSwapReviewRequested(),
  );
  expect(swap.state).toMatchObject({ status: 'form', quoteError: expect.stringContaining('Bitcoin') });
  // Empties the same array, so that the refused first request doesn't count in the check below.
  app.asked.orders.length = 0;
  app.answers.order = async () => answerOf('waiting', deposit);
  await app.send(swap, new UnifiedSwapReviewRequested());
  expect(app.asked.orders).toEqual([
    expect.objectContaining({
      withdrawalAddress: sampleAddresses.ethereum,
      refundAddress: sampleAddresses.bitcoin,
    }),
  ]);
  await app.pass(15_000);
  // The status has been asked for twice by now, and the order still has the memo "memo". The
  // wallet itself has paid nothing.
  expect(app.asked.statuses).toHaveLength(2);
  expect(swap.state).toMatchObject({ status: 'monitoring', canCancelOrder: true, order: deposit });
  expect([payments(), entry()?.depositExtraId]).toEqual([[], 'memo']);
  swap.close();
  // A second bloc that nobody gives a refund address. It takes up the order where the closed one
  // left it and still shows that address when the order turns out to be refunded.
  const later = await app.begin();
  app.answers.status = async () => answerOf('refunded');
  await app.send(later, new UnifiedSwapStatusRefreshed());
  expect(later.state).toMatchObject({ status: 'completed', refundAddress: sampleAddresses.bitcoin });
});
