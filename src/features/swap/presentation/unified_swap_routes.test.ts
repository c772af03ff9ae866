/*
 * Follows a swap past its review along two routes: within Zano, where it completes at once, and
 * into the dollar bridge, where a deposit is sent and then watched. Each group brings a fresh swap
 * to the review before each test, so the tests start with the confirmation. They change the
 * answers of the harness, confirm, and compare the state with the history. Much of this is about
 * doubt: what is kept when an answer is lost, and whom it stops later.
 */
import { afterEach, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import { type Failure, ServerFailure } from '#/core/error/failures';
import { fail, ok } from '#/core/error/result';
import { BroadcastUncertainFailure, TransactionFailure } from '#/core/error/transaction_errors';
import { ProfileId } from '#/core/profile/profile_id';
import { knownAsset } from '#/core/swaps/testing/known_asset';
import { SyncedSyncStatus } from '#/core/wallet/sync_status';
import {
  BridgeDepositBelowMarketFailure,
  BridgeDepositUncertainFailure,
} from '../domain/bridge/bridge_deposit_failures';
import { ProviderOrder } from '../domain/orders/provider_order';
import { SwapPayoutChangedFailure } from '../domain/orders/swap_payout_changed_failure';
import { ProviderQuote } from '../domain/quotes/provider_quote';
import { bridgeProviderId } from '../domain/swap_provider';
import { loadAddressRules, newSwap } from '../testing/new_swap';
import type { UnifiedSwapBloc } from './unified_swap_bloc';
import {
  UnifiedSwapAmountChanged,
  UnifiedSwapAssetSelected,
  UnifiedSwapBelowMarketAccepted,
  UnifiedSwapConfirmed,
  UnifiedSwapDestinationChanged,
  UnifiedSwapEditRequested,
  UnifiedSwapReset,
  UnifiedSwapReviewRequested,
  UnifiedSwapStarted,
} from './unified_swap_event';

const { ethereum, zano } = CoinType;
const oneZano = 10n ** 12n;

let app: ReturnType<typeof newSwap>;
let swap: UnifiedSwapBloc;
beforeAll(loadAddressRules);
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const entries = () => app.history.readAll();

/** Twice about the same amount of ZANO, in a new screen. */
async function swapAgain(): Promise<readonly string[]> {
  // Replaces the shared swap with a new one on the same harness, so whatever was stored before is
  // still there. The amounts 1.05 and 1 differ by 5 percent and are ordered in turn. A result of
  // form and then completed means that the first was stopped and the second let through.
  swap = await app.begin();
  const statuses = [];
  for (const text of ['1.05', '1']) {
    await app.send(
      swap,
      new UnifiedSwapAssetSelected({ asset: knownAsset('TDUSD:ZANO'), isFrom: false }),
      new UnifiedSwapAmountChanged({ text }),
      new UnifiedSwapReviewRequested(),
      new UnifiedSwapConfirmed(),
    );
    statuses.push(swap.state.status);
    // Clears the finished or stopped attempt, so that the second amount starts from an empty form.
    await app.send(swap, new UnifiedSwapReset());
  }
  return statuses;
}

describe('within Zano', () => {
  beforeEach(async () => {
    app = newSwap(zano);
    swap = await app.begin();
    await app.send(
      swap,
      new UnifiedSwapAssetSelected({ asset: knownAsset('TDUSD:ZANO'), isFrom: false }),
      new UnifiedSwapAmountChanged({ text: '1' }),
      new UnifiedSwapReviewRequested(),
    );
    expect(swap.state).toMatchObject({ status: 'review', route: 'native' });
  });

  test('a swap is done at once', async () => {
    await app.send(swap, new UnifiedSwapConfirmed());
    expect(swap.state).toMatchObject({ status: 'completed', nativeTxId: 'native-tx', order: null });
    // One ZANO is 10^12 atomic units, and the quote gives two whole coins for it, also counted
    // with 12 decimals.
    const amounts = { amountFrom: oneZano, amountTo: 2n * oneZano };
    expect(entries()).toEqual([expect.objectContaining({ ...amounts, status: 'success', route: 'native' })]);
  });

  test('one that may be done is not offered again, and its user is stopped once who orders the same', async () => {
    const failure = new BroadcastUncertainFailure('no answer');
    // Keeps the normal answer, to put it back once the uncertain one has been given.
    const { accept } = app.answers;
    app.answers.accept = async () => fail(failure);
    await app.send(swap, new UnifiedSwapConfirmed());
    // The amount is emptied, unlike after a plain refusal, so that the same swap can't be sent
    // again with one tap.
    expect(swap.state).toMatchObject({
      status: 'form',
      amountText: '',
      canConfirm: false,
      quoteError: failure.localizedMessage(),
    });
    app.answers.accept = accept;
    swap.close();
    expect(await swapAgain()).toEqual(['form', 'completed']);
  });

  test('the end of the app while the server answers leaves the same doubt, and no other profile knows of it', async () => {
    const { accept } = app.answers;
    // A promise that never settles leaves the swap where an app that ends in the middle would
    // leave it. The doubt must therefore be recorded before the answer comes.
    app.answers.accept = () => new Promise(() => {});
    await app.send(swap, new UnifiedSwapConfirmed());
    app.answers.accept = accept;
    app.profile.id = '0123456789ab';
    // The other profile goes first. Its two swaps pass, and they must not use up the warning that
    // the real profile still has to get.
    expect(await swapAgain()).toEqual(['completed', 'completed']);
    app.profile.id = ProfileId.real;
    expect(await swapAgain()).toEqual(['form', 'completed']);
  });

  // A refusal of the proposal leaves no doubt, so the form keeps the amount and only shows the
  // reason. The server's words appear as they are, while the code of the transaction failure is
  // turned into a sentence.
  test.each([
    [new ServerFailure('This offer is gone'), 'This offer is gone'],
    [
      new TransactionFailure('NOT_ENOUGH_MONEY'),
      'Funds from a recent transaction are still confirming. Try again in a few minutes.',
    ],
  ])('the proposal is refused: %s', async (failure, words) => {
    app.answers.proposal = async () => fail(failure);
    await app.send(swap, new UnifiedSwapConfirmed());
    expect(swap.state).toMatchObject({ status: 'form', amountText: '1', quoteError: words });
  });

  // The price in the review is for 2,000,000,000,000 units. After a minute it is fetched again,
  // and one unit less is enough to hold the swap in the review with nothing written to the
  // history. The second confirmation meets a price one unit better than the one last shown, and
  // goes through.
  test('an old price is asked for anew, and whoever would get less reads that before', async () => {
    const { nativeQuote } = app.answers;
    const quoteOf =
      (change: bigint): typeof nativeQuote =>
      async (order) => {
        // The normal quote is asked for first, and only its receiving amount is replaced. A
        // failure is passed on unchanged.
        const quote = await nativeQuote(order);
        return quote.ok ? ok(quote.value.copyWith({ receiveAmount: 2n * oneZano + change })) : quote;
      };
    app.clock.advance(60_000);
    app.answers.nativeQuote = quoteOf(-1n);
    await app.send(swap, new UnifiedSwapConfirmed());
    expect(swap.state).toMatchObject({ status: 'review', failure: expect.any(SwapPayoutChangedFailure) });
    expect(entries()).toEqual([]);
    app.clock.advance(60_000);
    app.answers.nativeQuote = quoteOf(0n);
    await app.send(swap, new UnifiedSwapConfirmed());
    expect([swap.state.status, entries()[0]?.amountTo]).toEqual(['completed', 2n * oneZano]);
  });

  test('who can get no new price reads that in the form', async () => {
    app.clock.advance(60_000);
    // Without a new price there is nothing left to review, so the swap returns to the form. The
    // reason stands in the form's own error, and the failure of the review is empty.
    app.answers.nativeQuote = async () => fail(new ServerFailure('Closed for today'));
    await app.send(swap, new UnifiedSwapConfirmed());
    expect(swap.state).toMatchObject({ status: 'form', failure: null, quoteError: 'Closed for today' });
  });

  test('too little for the fee', async () => {
    // The wallet now holds exactly the 1 ZANO to be swapped, but 1.01 is needed with the fee. The
    // new balance was not announced, so the confirmation has to read it itself, and the form then
    // shows it.
    app.wallet.setBalance(oneZano);
    await app.send(swap, new UnifiedSwapConfirmed());
    expect(swap.state.quoteError).toBe('Not enough ZANO for this swap plus the 0.01 ZANO fee');
    expect(swap.state.sendBalanceAtomic).toBe(oneZano);
  });

  test('coins that come during the review are there when the user goes back to the form', async () => {
    app.wallet.setBalance(20n * oneZano);
    // The balance alone changes nothing on the screen; this sync status tells the swap that there
    // is something new.
    app.wallet.emit(SyncedSyncStatus.withNews);
    await app.pass();
    await app.send(swap, new UnifiedSwapEditRequested());
    expect(swap.state).toMatchObject({ status: 'form', sendBalanceAtomic: 20n * oneZano });
  });

  test('whom a lock keeps from reading that the last swap may be done is stopped the next time', async () => {
    const { accept, nativeQuote } = app.answers;
    app.answers.accept = async () => fail(new BroadcastUncertainFailure('no answer'));
    await app.send(swap, new UnifiedSwapConfirmed());
    app.answers.accept = accept;
    await app.send(swap, new UnifiedSwapAmountChanged({ text: '1' }), new UnifiedSwapReviewRequested());
    // Makes the price a minute old, so that the confirmation asks for a new one and opens the gap
    // in which the swap is closed.
    app.clock.advance(60_000);
    app.answers.nativeQuote = async (order) => {
      const quote = await nativeQuote(order);
      // The swap closes while its confirmation is under way, so the warning is never shown. It
      // must not count as read, and the next similar order has to be stopped.
      swap.close();
      return quote;
    };
    await app.send(swap, new UnifiedSwapConfirmed());
    app.answers.nativeQuote = nativeQuote;
    expect(await swapAgain()).toEqual(['form', 'completed']);
  });
});

describe('into the dollar bridge', () => {
  // One dollar in atomic units, as USDC has six decimals.
  const dollars = 1_000_000n;
  // The first argument of each call so far, in order. It works only after the spy below has been
  // set.
  const deposits = () => vi.mocked(app.answers.bridgeDeposit).mock.calls.map(([deposit]) => deposit);

  beforeEach(async () => {
    app = newSwap(ethereum);
    app.wallet.setBalance(5n * dollars, VerifiedAssets.usdcOnEthereum);
    app.answers.quotes = async () =>
      ok([
        new ProviderQuote({
          provider: bridgeProviderId,
          name: '',
          ok: true,
          amountTo: 9n,
          rateType: 'fixed',
        }),
      ]);
    app.answers.status = async ({ id }) =>
      ok(new ProviderOrder({ provider: bridgeProviderId, id, status: 'confirming' }));
    // The spy records the calls and still gives the normal answer, until a test puts its own in
    // place.
    vi.spyOn(app.answers, 'bridgeDeposit');
    swap = await app.begin();
    await app.send(
      swap,
      new UnifiedSwapAssetSelected({ asset: knownAsset('USDC:ETH'), isFrom: true }),
      new UnifiedSwapAssetSelected({ asset: knownAsset('TDUSD:ZANO'), isFrom: false }),
      new UnifiedSwapAmountChanged({ text: '1' }),
      new UnifiedSwapDestinationChanged({ address: sampleAddresses.zano }),
      new UnifiedSwapReviewRequested(),
    );
    expect(swap.state).toMatchObject({ status: 'review', isInboundBridgeDeposit: true });
  });

  test('the deposit makes the order, and the history names what was really spent', async () => {
    vi.mocked(app.answers.bridgeDeposit).mockImplementation(async ({ onOrder }) => {
      // The order is announced before the deposit returns, as the swap has to store it before
      // money moves.
      await onOrder?.('deposit:1');
      // One unit less than the 1,000,000 asked for. The history must show this amount, not the
      // typed one.
      return ok({ orderId: 'deposit:1', txId: '0x1', spentAmount: 999_999n });
    });
    await app.send(swap, new UnifiedSwapConfirmed());
    expect(deposits()).toEqual([
      expect.objectContaining({ amount: dollars, exactOutput: 9n, destination: sampleAddresses.zano }),
    ]);
    expect(swap.state).toMatchObject({ status: 'monitoring', depositTxId: '0x1' });
    const entry = { status: 'confirming', depositTxId: '0x1', amountFrom: 999_999n };
    expect(entries()).toEqual([expect.objectContaining(entry)]);
  });

  test('who was told that a deposit was sent reads it when that has failed on its chain', async () => {
    vi.mocked(app.answers.bridgeDeposit).mockImplementation(async ({ onOrder }) => {
      await onOrder?.('deposit:1');
      app.wallet.standings.set('cross:tindraldollar_bridge:deposit:1', { kind: 'sent', txId: '0x1' });
      return ok({ orderId: 'deposit:1', txId: '0x1', spentAmount: null });
    });
    await app.send(swap, new UnifiedSwapConfirmed());
    expect(swap.state.status).toBe('monitoring');
    // The wallet now says that the deposit did not go out after all. The next look at it, within
    // 15 seconds, takes back the transaction id in the state and in the history, and the order
    // there waits for a deposit again.
    app.wallet.standings.set('cross:tindraldollar_bridge:deposit:1', { kind: 'unsent', txId: '' });
    await app.pass(15_000);
    expect(swap.state).toMatchObject({ status: 'depositFailed', depositTxId: '' });
    expect(entries()).toEqual([expect.objectContaining({ status: 'waiting', depositTxId: '' })]);
  });

  // Leaves a deposit in doubt: the order is known and the wallet has a transaction id, but the
  // sending ends without a clear answer.
  async function loseAnswer(): Promise<void> {
    vi.mocked(app.answers.bridgeDeposit).mockImplementation(async ({ onOrder }) => {
      await onOrder?.('deposit:1');
      app.wallet.standings.set('cross:tindraldollar_bridge:deposit:1', { kind: 'leaving', txId: '0x1' });
      return fail(new BridgeDepositUncertainFailure('no answer', 'deposit:1', '0x1'));
    });
    await app.send(swap, new UnifiedSwapConfirmed());
  }

  test('a deposit without an answer is found again, and is unknown until the bridge has seen it', async () => {
    await loseAnswer();
    // The id exists but is not shown as sent while in doubt.
    expect(swap.state).toMatchObject({ status: 'monitoring', isDepositInDoubt: true, depositTxId: '' });
    // The default is evaluated only if the history is empty, and then fails the test with a clear
    // cause.
    const [{ createdAt } = expect.fail()] = entries();
    swap.close();
    swap = app.open();
    // A new swap finds the open order from what was stored. It can't be cancelled, since the money
    // may be on its way, and the bridge is asked with the hash, so that it can look for the
    // deposit.
    await app.send(swap, new UnifiedSwapStarted());
    expect(swap.state).toMatchObject({ isDepositInDoubt: true, canCancelOrder: false });
    expect(app.asked.statuses.at(-1)).toMatchObject({ depositHash: '0x1' });
    app.answers.status = async ({ id }) =>
      ok(new ProviderOrder({ provider: bridgeProviderId, id, status: 'exchanging' }));
    // Now both the bridge and the wallet know the deposit, and the doubt ends. The unchanged time
    // of creation shows that the entry was updated, not written a second time.
    app.wallet.standings.set('cross:tindraldollar_bridge:deposit:1', { kind: 'sent', txId: '0x1' });
    await app.pass(15_000);
    expect(swap.state).toMatchObject({
      isDepositInDoubt: false,
      depositTxId: '0x1',
      order: { amount: dollars },
    });
    expect(entries()).toEqual([expect.objectContaining({ status: 'exchanging', createdAt })]);
  });

  test('a bad price is paid only when the user has accepted just that', async () => {
    const values = { bridgeValue: 900_000n, marketValue: 1_000_000n };
    const belowMarket: Failure = new BridgeDepositBelowMarketFailure('', dollars, values);
    // Refuses the first deposit only; later calls get the normal answer.
    vi.mocked(app.answers.bridgeDeposit).mockResolvedValueOnce(fail(belowMarket));
    await app.send(swap, new UnifiedSwapConfirmed());
    expect(swap.state).toMatchObject({ status: 'review', failure: belowMarket });
    // The amount accepted has to equal the bridge's value of 900,000. Accepting the 1,000,000 of
    // the deposit changes nothing, and no second call is made.
    await app.send(swap, new UnifiedSwapBelowMarketAccepted({ amount: dollars }));
    expect(deposits()).toHaveLength(1);
    await app.send(swap, new UnifiedSwapBelowMarketAccepted({ amount: 900_000n }));
    // The first attempt carried no consent. The second carries exactly the value the user
    // accepted.
    expect(deposits().map(({ acceptedBridgeValue }) => acceptedBridgeValue)).toEqual([null, 900_000n]);
    expect(swap.state.status).toBe('monitoring');
  });

  test('a deposit that can’t be stored never leaves', async () => {
    vi.mocked(app.answers.bridgeDeposit).mockImplementation(async ({ onOrder }) => {
      // Turns the outcome of storing the order into null or the text of the error, so that the
      // deposit can stop before anything is sent.
      const error = await onOrder?.('deposit:1').then(() => null, String);
      return error
        ? fail(new TransactionFailure(error))
        : ok({ orderId: 'deposit:1', txId: '', spentAmount: null });
    });
    // Storage fails only from here on, after the setup has reached the review.
    app.preferences.fail = () => new Error('ENOSPC');
    await app.send(swap, new UnifiedSwapConfirmed());
    expect(swap.state).toMatchObject({
      status: 'form',
      quoteError: expect.stringContaining('Free some space'),
    });
    // An order that could not be stored must not remain as the active one, or the next start would
    // watch a deposit that was never made.
    expect(app.history.activeFor('wallet')).toBeNull();
  });
});
