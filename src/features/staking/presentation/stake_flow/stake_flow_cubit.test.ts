/*
 * Drives the stake flow against a fake wallet and checks three things: which texts count as an
 * amount, which wallet calls are made in which order, and what state each outcome leaves behind.
 * Before each test a new flow is started and given a validator and the amount 2.5, so tests begin
 * at the step `amount`. `holdNext` keeps a wallet call open so that something can happen in the
 * middle of it, and `failNext` makes the next one fail.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { NetworkException } from '#/core/error/exceptions';
import {
  BroadcastUncertainException,
  OutdatedTransactionException,
  TransactionException,
} from '#/core/error/transaction_errors';
import { newPayment } from '#/core/payments/testing/new_payment';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { sampleSnapshot, sampleValidators } from '../../testing/sample_stakes';
import { stakeAmountFormatter } from './stake_amount_formatter';
import { StakeFlowCubit } from './stake_flow_cubit';
import { StakeFlowState } from './stake_flow_state';

const [validator] = sampleValidators as [(typeof sampleValidators)[number]];

let wallet: FakeLifecycleWallet;
let flow: StakeFlowCubit;
let sessions: WalletSessionManager;
/**
 * The flow reads this variable through a closure, so assigning it in a test changes what the next
 * balance read returns.
 */
let available: bigint;
beforeEach(async () => {
  available = 5n;
  wallet = FakeLifecycleWallet.opened(CoinType.solana);
  wallet.validators = [...sampleValidators];
  wallet.stakes = sampleSnapshot([]);
  sessions = new WalletSessionManager();
  sessions.begin('solana_1', wallet);
  flow = new StakeFlowCubit({
    wallet,
    payment: newPayment(sessions),
    readAvailable: async () => available,
    readPrice: async () => null,
  });
  // This waits for the validators alone. `start` launches the reads of terms, balance and price
  // without awaiting them.
  await flow.start();
  flow.pick(validator);
  flow.amountChanged('2.5');
  // What `start` asked of the wallet would otherwise stand before `buildStake` in the exact lists
  // that the tests compare.
  wallet.calls.length = 0;
});
afterEach(() => flow.close());

const called = () => wallet.calls.map(([name]) => name);

// SOL has nine decimals, so ".5" is 500,000,000 lamports. Empty text, a zero and an amount below
// one lamport all give null, and `review` does nothing on null.
test.each([
  ['', null],
  ['.', null],
  ['0.000', null],
  ['0.0000000001', null],
  ['.5', 500_000_000n],
  ['2.', 2_000_000_000n],
])('"%s" is %s lamports', (amountText, lamports) => {
  expect(StakeFlowState.initial.copyWith({ amountText }).typedAmount).toBe(lamports);
});

// The text before the edit is empty in each row, so an empty result means that the edit was turned
// down and the old text stayed.
test.each([
  ['0,5', '0.5'],
  ['1.2.3', ''],
  ['1e9', ''],
  ['0.1234567891', ''], // A digit too many isn't taken.
])('"%s" becomes "%s" in the field', (typed, text) => {
  expect(stakeAmountFormatter.formatEditUpdate('', typed)).toBe(text);
});

test('a stake is priced, sent and done', async () => {
  await flow.review();
  expect(wallet.calls).toEqual([
    ['buildStake', { amount: 2_500_000_000n, max: false, vote: validator.vote }],
  ]);
  expect(flow.state).toMatchObject({ step: 'review', pending: { amount: 2_500_000_000n }, available: 5n });
  await flow.confirm();
  expect(flow.state).toMatchObject({ step: 'done', submitting: false });
  expect(flow.back()).toBe(false);
  // Closing after a successful send must not add a `discard` to the calls, which the next line
  // checks.
  flow.close();
  expect(called()).toEqual(['buildStake', 'commit']);
});

test('the priced maximum stands in the field when the user comes back to it', async () => {
  flow.amountChanged('');
  // With the fee taken off, 1,234,567,890,123 lamports remain, which nine decimals turn into the
  // text 1234.567890123. The empty field doesn't stop this review, because `max` puts 0n in place
  // of the typed amount.
  wallet.setBalance(1_234_567_890_123n + wallet.fee);
  await flow.review({ max: true });
  expect(flow.back()).toBe(true);
  expect(flow.state).toMatchObject({ step: 'amount', pending: null, amountText: '1234.567890123' });
  expect(wallet.calls).toMatchObject([
    ['buildStake', { max: true }],
    ['discard', 'pending-1'],
  ]);
});

test('nothing leads back while a stake is priced or sent', async () => {
  const building = wallet.holdNext('buildStake');
  const priced = flow.review();
  // `back` returns true although the step stays the same: true tells the page to stay open, not
  // that a step was taken.
  expect([flow.back(), flow.state.step]).toEqual([true, 'amount']);
  building.resolve();
  await priced;
  const sending = wallet.holdNext('commit');
  const sent = flow.confirm();
  expect([flow.back(), flow.state.step]).toEqual([true, 'review']);
  sending.resolve();
  await sent;
  expect(called()).toEqual(['buildStake', 'commit']);
});

test('a refused stake can be sent again, one whose outcome is unclear can not', async () => {
  await flow.review();
  wallet.failNext('commit', new TransactionException('refused'));
  await flow.confirm();
  expect(flow.state).toMatchObject({ step: 'review', failure: { message: 'refused' } });
  wallet.failNext('commit', new BroadcastUncertainException('no answer'));
  // The balance changes before the second send, so that the read after an unclear outcome can be
  // told from the one at the start, which gave 5n.
  available = 2n;
  await flow.confirm();
  expect(flow.state).toMatchObject({ step: 'amount', pending: null, failure: { message: 'no answer' } });
  // `confirm` doesn't await that balance read, so the new figure may arrive after it has returned.
  await vi.waitFor(() => expect(flow.state.available).toBe(2n));
  flow.amountChanged('3');
  expect(flow.state.failure).toBeNull();
});

test('a stake that no network takes any more is built and confirmed anew', async () => {
  await flow.review();
  wallet.failNext('commit', new OutdatedTransactionException('taken'));
  await flow.confirm();
  expect(flow.state).toMatchObject({ step: 'amount', pending: null, failure: { message: 'taken' } });
  await flow.review();
  await flow.confirm();
  expect(flow.state.step).toBe('done');
  // The outdated stake is discarded before a new one is built. The second one was sent, so no
  // second `discard` follows.
  expect(called()).toEqual(['buildStake', 'commit', 'discard', 'buildStake', 'commit']);
});

test('a stake that is priced too late for the page is given back', async () => {
  const building = wallet.holdNext('buildStake');
  const priced = flow.review();
  // Closing has to fall in the middle of the build, so the test first waits until the wallet has
  // been asked.
  await vi.waitFor(() => expect(called()).toEqual(['buildStake']));
  flow.close();
  building.resolve();
  await priced;
  expect(called()).toEqual(['buildStake', 'discard']);
});

test('the validators can be asked for again, and terms nobody has read yet are', async () => {
  // A snapshot without a minimum makes the flow ask a second time, with `refresh`, which is
  // expected below.
  wallet.stakes = sampleSnapshot([]).copyWith({ minimum: null });
  wallet.failNext('stakeValidators', new NetworkException('no route'));
  const again = new StakeFlowCubit({
    wallet,
    payment: newPayment(sessions),
    // A failed balance read is caught inside the flow: `available` stays null and `start` still
    // resolves.
    readAvailable: () => Promise.reject(new NetworkException('no route')),
    readPrice: async () => 31.5,
  });
  await again.start();
  expect(again.state).toMatchObject({ validators: null, validatorsFailed: true, available: null });
  expect(wallet.calls).toContainEqual(['stakingSnapshot', { refresh: true }]);
  await again.loadValidators();
  expect(again.state).toMatchObject({ validators: sampleValidators, validatorsFailed: false });
  // `afterEach` closes only the shared `flow`, so this second one is closed by hand.
  again.close();
});
