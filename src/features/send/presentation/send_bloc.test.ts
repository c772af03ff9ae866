/*
 * Drives SendBloc with events against a fake wallet and checks its state, the order of the
 * wallet's calls and what is written down or told elsewhere. The first block runs for each coin in
 * CoinType.values: Zano hands over a payment in one submitTransfer, while the others build a
 * transfer for the review and commit or discard it later. openForm, fillIn, review and confirm
 * take a payment from one status to the next and have to run in that order. They share app, which
 * each newSend replaces together with its wallet.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { chainCapabilities } from '#/config/chain_capabilities';
import { nativeAsset } from '#/core/assets/native_asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import { NetworkException } from '#/core/error/exceptions';
import {
  ArrivedPaymentException,
  BroadcastUncertainException,
  BroadcastUncertainFailure,
  OutdatedTransactionException,
  PendingTransactionException,
  TransactionException,
  TransactionFailure,
} from '#/core/error/transaction_errors';
import { settlementOf } from '#/core/sync/settlement_of';
import { SaplingParamsPrerequisite } from '#/core/wallet/send_prerequisite';
import { SendTerms } from '#/core/wallet/send_terms';
import { ConnectingSyncStatus, SyncedSyncStatus } from '#/core/wallet/sync_status';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { SendMessages } from '#/l10n/send_messages';
import { newSend } from '../testing/new_send';
import type { SendBloc } from './send_bloc';
import {
  SendAmountChanged,
  SendAssetSelected,
  SendConfirmed,
  SendDestinationChanged,
  SendEditRequested,
  SendIncludeTransparentChanged,
  SendMaxRequested,
  SendMemoChanged,
  SendNoteChanged,
  SendPrerequisiteAccepted,
  SendPrerequisiteDeclined,
  SendReset,
  SendReviewRequested,
  SendStarted,
} from './send_event';

const { zano, monero, bitcoin, zcash, tron, solana } = CoinType;
const synced = SyncedSyncStatus.instance;

let app: ReturnType<typeof newSend>;

// The fake timers have to be in place before a bloc is opened, or its polling would run on real
// ones that pass can't advance and getTimerCount doesn't count.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Moves both the app's clock and the fake timers, the clock first, so that a timer that fires
 * already finds the later time. With zero it just lets due timers and pending promises run.
 */
async function pass(milliseconds = 0): Promise<void> {
  app.clock.advance(milliseconds);
  await vi.advanceTimersByTimeAsync(milliseconds);
}

/**
 * One whole coin in atomic units. A typed '2' has to arrive in the request as 2n * unit(coin).
 */
const unit = (coin: CoinType) => 10n ** BigInt(coin.decimals);

/** The form of a synced wallet with ten coins. */
async function openForm(coin: CoinType): Promise<SendBloc> {
  // Balance and sync status are set before the bloc starts, so its first load already finds them.
  // Tests that need a failure or another status at the start prepare app themselves and call
  // begin.
  app = newSend(coin);
  app.wallet.setBalance(10n * unit(coin));
  app.wallet.emit(synced);
  return begin();
}

async function begin(): Promise<SendBloc> {
  // Opens a further bloc on the app as it stands, so the calls of an earlier one remain in the
  // wallet's list.
  const send = app.open();
  send.add(new SendStarted());
  await pass();
  return send;
}

/** Two coins to somebody. */
function fillIn(send: SendBloc): void {
  const { coin } = app.wallet;
  // The coin is selected explicitly because a form needn't start with it: on Zano the form stands
  // on tdUSD after a reset, and the amount would then be counted in that token.
  send.add(new SendAssetSelected({ asset: nativeAsset(coin) }));
  send.add(new SendAmountChanged({ amount: '2' }));
  send.add(new SendDestinationChanged({ destination: sampleAddresses[coin.name] }));
}

async function review(send: SendBloc): Promise<void> {
  send.add(new SendReviewRequested());
  await pass();
  // A review that fell back to the form stops the test here, instead of confusing a later
  // expectation.
  expect(send.state).toMatchObject({ status: 'review', failure: null });
}

async function openReview(coin: CoinType): Promise<SendBloc> {
  const send = await openForm(coin);
  fillIn(send);
  await review(send);
  return send;
}

/**
 * Expects nothing of the outcome, so it also serves for taps that are refused, held up or ignored.
 */
async function confirm(send: SendBloc): Promise<void> {
  send.add(new SendConfirmed());
  await pass();
}

/** How transactions came and went, in order: "build", "commit", "discard". */
function steps(): string[] {
  // Wallet calls that are neither one of the three nor submitTransfer, such as balance or address
  // queries, yield an empty array, which flatMap drops. Zano's single call shows up as 'submit'.
  return app.wallet.calls.flatMap(([name]) => {
    const step = { buildRatePricedTransfer: 'build', commit: 'commit', discard: 'discard' }[name as string];
    return step ?? (name === 'submitTransfer' ? 'submit' : []);
  });
}

/**
 * The amount of 5 is not what fillIn pays, so the transfer has to be recognised as the payment by
 * its txId.
 */
const transfer = (txId: string, confirmations: number) =>
  new WalletTransfer({
    txId,
    assetId: nativeAsset(app.wallet.coin).id,
    amount: 5n,
    incoming: false,
    confirmations,
    timestamp: new Date(0),
  });

describe.each(CoinType.values)('$name', (coin) => {
  // A staged coin has something to discard when a review is called off. Zano touches no funds
  // before the confirmation, so a review that ends early leaves its list of steps empty.
  const isStaged = coin !== zano;

  test('what the review shows is sent once, written down, and followed until it is final', async () => {
    const send = await openForm(coin);
    fillIn(send);
    send.add(new SendNoteChanged({ note: ' rent ' }));
    await review(send);
    const address = sampleAddresses[coin.name];
    // Zano has no built transfer to take a fee from, so a fixed one is expected: 10,000,000,000
    // units at twelve decimals, or 0.01 ZANO.
    const fee = isStaged ? app.wallet.fee : 10_000_000_000n;
    expect(send.state.request).toMatchObject({ destination: address, amount: 2n * unit(coin), fee });

    send.add(new SendConfirmed());
    expect(send.state.status).toBe('submitting');
    // The status changed to 'submitting' before any await, and that is what shuts out this second
    // tap and the edits after it. Without it there could be two commits, or a record with a
    // recipient and a note that don't belong to the payment.
    send.add(new SendConfirmed());
    send.add(new SendEditRequested());
    send.add(new SendAmountChanged({ amount: '9' }));
    send.add(new SendDestinationChanged({ destination: '@somebody' }));
    send.add(new SendNoteChanged({ note: 'something else' }));
    await pass();
    expect(steps()).toEqual(isStaged ? ['build', 'commit'] : ['submit']);
    expect(send.state).toMatchObject({ status: 'success', amountInput: '2', confirmationProgress: null });
    const txId = send.state.primaryTxHash;
    const walletId = 'wallet';
    expect(app.recipients).toEqual([{ address, alias: '', txId, walletId }]);
    expect(app.notes).toEqual([{ note: 'rent', txId, walletId }]);

    const { finalAt } = settlementOf(coin);
    const polls = () => app.wallet.calls.filter(([name]) => name === 'getTransfersPage').length;
    // The id comes back in upper case, so the comparison has to ignore case. As the transfer
    // already has finalAt confirmations, the first poll that finds it is also the last.
    app.wallet.transfers = [transfer(`${txId}`.toUpperCase(), finalAt)];
    await pass(30_000);
    expect(send.state.confirmationProgress).toMatchObject({ confirmations: finalAt, target: finalAt });
    const before = polls();
    await pass(60_000);
    // Another minute without a new query shows that polling has ended, not merely slowed down.
    expect(polls()).toBe(before);
    // The page itself showed the success, so nothing is left to be told later.
    expect(app.unfinished.take(walletId)).toBe(false);
  });

  test('a payment that a lock cuts short keeps its recipient and its note, and is told of later', async () => {
    const send = await openForm(coin);
    fillIn(send);
    send.add(new SendNoteChanged({ note: 'rent' }));
    await review(send);
    // Holds the wallet's call open until resolve, so the lock and the close both fall in the
    // middle of the send.
    const sending = app.wallet.holdNext(isStaged ? 'commit' : 'submitTransfer');
    await confirm(send);
    const { walletId } = app;
    app.sessions.lock();
    send.close();
    sending.resolve();
    await pass();
    expect(app.recipients).toMatchObject([{ address: sampleAddresses[coin.name], walletId }]);
    expect(app.notes).toMatchObject([{ note: 'rent', walletId }]);
    // A closed bloc changes its state no more, so it still says 'submitting' although the
    // recipient and the note were written after the close.
    expect(send.state.status).toBe('submitting');
    // Taking the mark also clears it: the first take gives true, the second false, so the news is
    // told once.
    expect([app.unfinished.take(walletId), app.unfinished.take(walletId)]).toEqual([true, false]);
  });

  test('whoever leaves the page during the send hears of its end, and can pay again', async () => {
    const send = await openReview(coin);
    const sending = app.wallet.holdNext(isStaged ? 'commit' : 'submitTransfer');
    await confirm(send);
    send.close();
    sending.reject(new NetworkException('no route'));
    await pass();
    // There is no page left to show the failure, so it's told through the app. That settles the
    // matter, which is why no unfinished mark remains. The built transfer is discarded, so a new
    // payment isn't blocked by it.
    expect(app.told).toEqual(['No connection. Check your internet and try again.']);
    expect([steps().at(-1), app.unfinished.take(app.walletId)]).toEqual([
      isStaged ? 'discard' : 'submit',
      false,
    ]);
  });

  test('a change of wallet right after the tap sends nothing, from neither of them', async () => {
    const send = await openReview(coin);
    send.add(new SendConfirmed());
    const other = FakeLifecycleWallet.opened(coin);
    // No await lies between the tap and the change of session, so the payment has not yet reached
    // the wallet's commit or submitTransfer. The built transfer is discarded in the wallet that
    // built it, and the new wallet gets no call at all.
    app.sessions.begin('other', other);
    send.add(new SendConfirmed());
    await pass();
    expect(steps()).toEqual(isStaged ? ['build', 'discard'] : []);
    expect(other.calls).toEqual([]);
  });

  test('after a refusal the same is sent again, after a doubt it is not', async () => {
    const send = await openReview(coin);
    const call = isStaged ? 'commit' : 'submitTransfer';
    // A plain refusal keeps the review and its built transfer. The next tap commits the same one,
    // so no second 'build' appears between the two commits.
    app.wallet.failNext(call, new TransactionException('refused'));
    await confirm(send);
    expect(send.state).toMatchObject({ status: 'review', failure: new TransactionFailure('refused') });

    // Without an answer the payment may have gone out all the same. The request is therefore
    // dropped and the input kept, and a new payment takes a new review.
    app.wallet.failNext(call, new BroadcastUncertainException('no answer'));
    await confirm(send);
    expect(send.state).toMatchObject({
      status: 'form',
      failure: new BroadcastUncertainFailure('no answer'),
      request: null,
      amountInput: '2',
    });
    expect(steps()).toEqual(isStaged ? ['build', 'commit', 'commit'] : ['submit', 'submit']);
    // The tap now meets the form instead of a review, so the count of steps stays as it was.
    await confirm(send);
    expect(steps()).toHaveLength(isStaged ? 3 : 2);
  });

  test('an edit calls a review off, and what was built for it goes before the next is built', async () => {
    const send = await openForm(coin);
    fillIn(send);
    // Zano builds nothing for a review, so its address check is held up in place of the build.
    const slow = app.wallet.holdNext(isStaged ? 'buildRatePricedTransfer' : 'validateAddress');
    send.add(new SendReviewRequested());
    send.add(new SendReviewRequested());
    await pass();
    expect(send.state.status).toBe('validating');
    // The edit comes while the first build is still running. The second review waits for that
    // build to end and be discarded, and only then builds for 3 coins, so two built transfers
    // never exist side by side.
    send.add(new SendAmountChanged({ amount: '3' }));
    send.add(new SendReviewRequested());
    await pass();
    slow.resolve();
    await pass();
    expect(send.state).toMatchObject({ status: 'review', request: { amount: 3n * unit(coin) } });
    // Leaving the finished review causes the second 'discard'.
    send.add(new SendEditRequested());
    expect(send.state).toMatchObject({ status: 'form', request: null });
    await pass();
    expect(steps()).toEqual(isStaged ? ['build', 'discard', 'build', 'discard'] : []);
  });

  test('the page leaves nothing behind', async () => {
    const send = await openReview(coin);
    send.close();
    const other = await begin();
    fillIn(other);
    const late = app.wallet.holdNext(isStaged ? 'buildRatePricedTransfer' : 'validateAddress');
    other.add(new SendReviewRequested());
    await pass();
    // Here the build is still open when the page closes. Its late result has to be discarded as
    // well, though nobody waits for it any more.
    other.close();
    late.resolve();
    await pass(60_000);
    expect(steps()).toEqual(isStaged ? ['build', 'discard', 'build', 'discard'] : []);
    // A poll or a delay that outlived its bloc would be counted here.
    expect(vi.getTimerCount()).toBe(0);
  });

  test('"Send another" begins anew, with what is left', async () => {
    const send = await openReview(coin);
    await confirm(send);
    // Changed after the payment and before the reset, so a total of 3 coins can come from a fresh
    // look at the wallet but not from the old state.
    app.wallet.setBalance(3n * unit(coin));
    send.add(new SendReset());
    await pass();
    expect(send.state).toMatchObject({ status: 'form', request: null, txHash: null, destination: '' });
    expect(send.state.asset).toEqual(coin === zano ? VerifiedAssets.tdUsd : nativeAsset(coin));
    expect(send.state.balances.get(nativeAsset(coin).id)?.total).toBe(3n * unit(coin));
  });
});

test('who only learns after the tap that an earlier payment has arrived can not pay again by a second one', async () => {
  const send = await openReview(zano);
  const arrived = new ArrivedPaymentException('c0ffee');
  app.wallet.failNext('submitTransfer', arrived);
  await confirm(send);
  // The failure has led back to the form, so the second tap submits nothing and the list holds a
  // single 'submit'.
  await confirm(send);
  expect(steps()).toEqual(['submit']);
  expect(send.state).toMatchObject({ status: 'form', amountInput: '2', failure: arrived.toFailure() });
});

test.each([
  new OutdatedTransactionException('nonce too low'),
  new PendingTransactionException('double spend'),
])('what no network takes any more is built and confirmed anew: %s', async (refusal) => {
  const send = await openReview(monero);
  app.wallet.failNext('commit', refusal);
  await confirm(send);
  // Unlike a plain refusal, these two end the review: the built transfer is useless and gets
  // discarded. This second tap finds the form and does nothing, so a new build has to wait for the
  // next review.
  await confirm(send);
  expect(send.state).toMatchObject({
    status: 'form',
    amountInput: '2',
    failure: { message: refusal.message },
  });
  await review(send);
  expect(steps()).toEqual(['build', 'commit', 'discard', 'build']);
  await confirm(send);
  expect(send.state.status).toBe('success');
});

test('what was paid in one profile is not written into another', async () => {
  const send = await openReview(monero);
  const sending = app.wallet.holdNext('commit');
  await confirm(send);
  app.sessions.lock();
  // The profile changes while the commit is still open. After a lock alone the recipient is still
  // written, as an earlier test shows; here it must not be, or one profile would learn whom
  // another has paid.
  app.profile.id = '0123456789ab';
  sending.resolve();
  await pass();
  expect(app.recipients).toEqual([]);
});

test('all there is leaves, as much as that is by the time of the review', async () => {
  const send = await openForm(monero);
  send.add(new SendMaxRequested());
  expect(send.state.amountInput).toBe('10');
  send.add(new SendDestinationChanged({ destination: sampleAddresses.monero }));
  await review(send);
  // The field shows the whole balance of 10, while the request holds 10 coins less the fee,
  // because both come out of the same balance.
  expect(send.state.request?.amount).toBe(10n * unit(monero) - app.wallet.fee);
});

test('a chain has its own terms, and they stand on the review', async () => {
  const onTron = await openForm(tron);
  // Set after the form has opened, so the ceiling has to be asked for during the review.
  app.wallet.feeCeiling = 5000n;
  fillIn(onTron);
  await review(onTron);
  expect(onTron.state.feeCeilingAtomic).toBe(5000n);

  const onSolana = await openForm(solana);
  app.wallet.sendTerms = new SendTerms({ accountSetup: 2_039_280n, memo: null, recipientGets: 7n });
  fillIn(onSolana);
  await review(onSolana);
  expect(onSolana.state.sendTerms).toEqual(app.wallet.sendTerms);
  // The terms belong to the one reviewed transfer and go with it, so a later review can't show
  // those of an earlier one.
  onSolana.add(new SendEditRequested());
  expect(onSolana.state.sendTerms).toEqual(SendTerms.none);
});

test('what a payment changed shows on the open form at once, and after a review on the way back', async () => {
  const send = await openForm(bitcoin);
  const receive = async (coins: bigint) => {
    app.wallet.setBalance(coins * unit(bitcoin));
    app.wallet.emit(SyncedSyncStatus.withNews);
    await pass();
  };
  await receive(3n);
  expect(send.state.availableAtomic).toBe(3n * unit(bitcoin));
  fillIn(send);
  await review(send);
  // The funds change while the review is open. The way back to the form has to bring the 4 coins,
  // not the 3 that the form last knew.
  await receive(4n);
  send.add(new SendEditRequested());
  await pass();
  expect(send.state).toMatchObject({ status: 'form', availableAtomic: 4n * unit(bitcoin) });
});

describe('the chosen speed', () => {
  test('is paid for, by estimates that are asked for again where there were none', async () => {
    app = newSend(bitcoin);
    app.wallet.setBalance(10n * unit(bitcoin));
    app.wallet.emit(synced);
    // Both failures are used up by the time the first review request has ended, so the second
    // review gets an answer. They're set before begin because the form's own start may already ask
    // for rates.
    app.wallet.failNext('estimateFeeRates', new NetworkException('no route'), 2);
    const send = await begin();
    fillIn(send);
    send.add(new SendReviewRequested());
    await pass();
    expect(send.state.status).toBe('form');
    expect(send.state.failure?.localizedMessage()).toBe(SendMessages.noFeeRate);
    await review(send);
    expect(app.wallet.calls.findLast(([name]) => name === 'buildRatePricedTransfer')?.[1]).toMatchObject({
      feeRate: app.wallet.feeRates.normal,
    });
  });
});

describe('Zcash', () => {
  test('a memo goes with the transfer from the start, and one that changes the fee is shown first', async () => {
    const send = await openForm(zcash);
    fillIn(send);
    send.add(new SendMemoChanged({ memo: 'for May' }));
    await review(send);
    // A memo is part of the built transfer, so this change makes it outdated. The replacement is
    // built at the next tap, not while typing.
    send.add(new SendMemoChanged({ memo: 'for June' }));
    app.wallet.fee = 2000n;
    // The new transfer costs 2000, which the review has not shown yet. The tap therefore ends in
    // the review again, and the one after it commits what is already built.
    await confirm(send);
    expect(send.state).toMatchObject({ status: 'review', request: { fee: 2000n } });
    expect(send.state.failure?.localizedMessage()).toBe(SendMessages.feeChanged);
    expect(steps()).toEqual(['build', 'discard', 'build']);
    await confirm(send);
    expect(send.state.status).toBe('success');
    expect(steps()).toEqual(['build', 'discard', 'build', 'commit']);
    const comments = app.wallet.calls.flatMap(([name, order]) =>
      name === 'buildRatePricedTransfer' ? (order as { comment: string }).comment : [],
    );
    expect(comments).toEqual(['for May', 'for June']);
  });

  test('where the new transfer could not be built, the next tap builds one', async () => {
    const send = await openReview(zcash);
    send.add(new SendMemoChanged({ memo: 'hello' }));
    app.wallet.failNext('buildRatePricedTransfer', new NetworkException('no route'));
    // The old transfer is discarded before the new build fails, so the review now stands without
    // one. With the fee unchanged, the next tap builds and commits in one go.
    await confirm(send);
    expect(send.state.status).toBe('review');
    await confirm(send);
    expect(send.state.status).toBe('success');
    expect(steps()).toEqual(['build', 'discard', 'build', 'build', 'commit']);
  });

  test('other funds need another transfer, and only the last choice counts', async () => {
    const send = await openForm(zcash);
    app.wallet.pools = new Map([
      ['orchard', 5n],
      ['transparent', 5n],
    ]);
    fillIn(send);
    await review(send);
    expect(send.state.sourcePools).toEqual(['orchard']);
    const slow = app.wallet.holdNext('buildRatePricedTransfer');
    send.add(new SendIncludeTransparentChanged({ isIncluded: true }));
    await pass();
    // A tap during replanning is ignored, since the transfer it would confirm is just being
    // replaced.
    await confirm(send);
    expect(send.state).toMatchObject({ status: 'review', replanning: true });
    // Two more changes arrive while the build is held up. The choice in the middle is skipped:
    // after the held build there is one further 'build', not two.
    send.add(new SendIncludeTransparentChanged({ isIncluded: false }));
    send.add(new SendIncludeTransparentChanged({ isIncluded: true }));
    slow.resolve();
    await pass();
    expect(send.state).toMatchObject({ replanning: false, sourcePools: ['orchard', 'transparent'] });
    expect(steps()).toEqual(['build', 'discard', 'build', 'discard', 'build']);

    app.wallet.failNext('buildRatePricedTransfer', new NetworkException('no route'));
    send.add(new SendIncludeTransparentChanged({ isIncluded: false }));
    await pass();
    // The switch failed, so the choice falls back to the last one that reached the review, which
    // included the transparent funds.
    expect(send.state).toMatchObject({ status: 'form', includeTransparentFunds: true, replanning: false });
  });

  test('funds that were chosen and refused again are not spent, even when the way back to the review fails', async () => {
    const send = await openReview(zcash);
    const slow = app.wallet.holdNext('buildRatePricedTransfer');
    send.add(new SendIncludeTransparentChanged({ isIncluded: true }));
    await pass();
    send.add(new SendIncludeTransparentChanged({ isIncluded: false }));
    app.wallet.failNext('buildRatePricedTransfer', new NetworkException('no route'));
    slow.resolve();
    await pass();
    // The plan with transparent funds never reached the review, so the failure leaves the choice
    // at false.
    expect(send.state).toMatchObject({ status: 'form', includeTransparentFunds: false });
  });

  const prerequisite = new SaplingParamsPrerequisite({ reason: 'paysSaplingAddress' });

  test('files that are missing are asked for, got, and then the transfer leaves', async () => {
    const send = await openForm(zcash);
    app.wallet.prerequisite = prerequisite;
    fillIn(send);
    await review(send);
    // The wallet is asked for a prerequisite at the tap. The built transfer is kept through the
    // prompt, the refusal and the failed download, which is why the steps at the end show one
    // 'build' and one 'commit'.
    await confirm(send);
    expect(send.state).toMatchObject({ status: 'review', prerequisite, prerequisitePrompt: true });
    send.add(new SendPrerequisiteDeclined());
    send.add(new SendPrerequisiteAccepted()); // A late tap on the sheet that closes.
    await pass();
    expect(send.state).toMatchObject({ status: 'review', prerequisitePrompt: false });
    await confirm(send);
    expect(send.state.prerequisitePrompt).toBe(true);

    app.wallet.failNext('fulfilPrerequisite', new NetworkException('no route'));
    send.add(new SendPrerequisiteAccepted());
    await pass();
    expect(send.state).toMatchObject({ status: 'review', prerequisitePrompt: false });
    expect(send.state.failure?.localizedMessage()).toContain("couldn't be downloaded");

    await confirm(send);
    // Accepting starts the download at once, so the second tap starts no other and the decline no
    // longer counts. When the files are there the transfer leaves without a further confirmation.
    send.add(new SendPrerequisiteAccepted());
    send.add(new SendPrerequisiteAccepted());
    send.add(new SendPrerequisiteDeclined());
    expect(send.state).toMatchObject({ fulfillingPrerequisite: true, prerequisitePrompt: true });
    await pass();
    expect(send.state).toMatchObject({ status: 'success', prerequisitePrompt: false });
    expect(steps()).toEqual(['build', 'commit']);
  });

  test('whoever leaves the review during the download has not paid', async () => {
    const send = await openForm(zcash);
    app.wallet.prerequisite = prerequisite;
    fillIn(send);
    await review(send);
    await confirm(send);
    const download = app.wallet.holdNext('fulfilPrerequisite');
    send.add(new SendPrerequisiteAccepted());
    await pass();
    // The consent was for the review that is now left. When the download ends it must not go on to
    // the commit, so the steps end with 'discard'.
    send.add(new SendEditRequested());
    download.resolve();
    await pass();
    expect(send.state).toMatchObject({ status: 'form', fulfillingPrerequisite: false });
    expect(steps()).toEqual(['build', 'discard']);
  });
});

describe('a sync', () => {
  test('brings funds to a form that keeps what was typed', async () => {
    const send = await openForm(monero);
    fillIn(send);
    const statuses = new Set<string>();
    // Collects each status from here on. A single 'form' proves that the reload never passed
    // through a loading status, which would take the fields away from whoever is typing.
    send.stream.listen(({ status }) => statuses.add(status));
    app.wallet.emit(ConnectingSyncStatus.instance);
    await pass();
    app.wallet.setBalance(20n * unit(monero));
    app.wallet.emit(synced);
    await pass();
    expect(send.state).toMatchObject({ amountInput: '2', availableAtomic: 20n * unit(monero) });
    expect([...statuses]).toEqual(['form']);
    expect(send.state.shouldGateOnSync).toBe(false);
  });

  test('overtakes a slower look at the funds', async () => {
    const send = await openForm(monero);
    const slow = Promise.withResolvers<Awaited<ReturnType<FakeLifecycleWallet['getBalances']>>>();
    // Just the first call gets the slow promise; later ones reach the fake wallet. The answer is a
    // copy of the balances taken before the change, so it is truly outdated when it arrives last,
    // and the state has to keep the 1 from the second look.
    vi.spyOn(app.wallet, 'getBalances').mockReturnValueOnce(slow.promise);
    const before = new Map(app.wallet.balances);
    send.add(new SendStarted());
    app.wallet.setBalance(1n);
    send.add(new SendStarted());
    await pass();
    slow.resolve(before);
    await pass();
    expect(send.state).toMatchObject({ status: 'form', availableAtomic: 1n });
  });

  test('that is the first one ends in the form, also after a failure', async () => {
    app = newSend(monero);
    app.wallet.emit(ConnectingSyncStatus.instance);
    // openForm would report a synced wallet too early for this case. The load fails while the
    // wallet is still connecting, and the first synced status has to trigger another load by
    // itself.
    app.wallet.failNext('getBalances', new NetworkException('no route'));
    const send = await begin();
    expect(send.state).toMatchObject({ status: 'loadFailure', shouldGateOnSync: true });
    app.wallet.emit(synced);
    await pass();
    expect(send.state).toMatchObject({ status: 'form', shouldGateOnSync: false });
  });
});

test.each(CoinType.values.filter(({ name }) => chainCapabilities[name].multiAsset))(
  'a token of $name is sent by itself',
  async (coin) => {
    const send = await openForm(coin);
    const token = { zano: 'tdUsd', ethereum: 'usdcOnEthereum', tron: 'usdtOnTron', solana: 'usdcOnSolana' }[
      coin.name as string
    ] as keyof typeof VerifiedAssets;
    const asset = VerifiedAssets[token];
    app.wallet.setBalance(1000n, asset);
    // Loads the balances again, as the token's arrived after the form was opened.
    send.add(new SendStarted());
    await pass();
    fillIn(send);
    // Comes after fillIn, which selects the chain's own coin.
    send.add(new SendAssetSelected({ asset }));
    send.add(new SendMaxRequested());
    await review(send);
    // The whole 1000 units are sent: the fee is paid in the chain's own coin, so nothing is taken
    // off as it is for Monero's maximum.
    expect(send.state.request).toMatchObject({ asset, amount: 1000n });
  },
);
