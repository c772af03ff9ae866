/*
 * Checks the repository for swaps with the server from the question to the accepted transaction,
 * with a real `SwapQuoteClient` over fake HTTP and fakes for the wallet's part. `answer` decides
 * what each path returns, while `asked`, `terms` and `stores` record what the repository did.
 * `beforeEach` resets them, opens a wallet session and then creates the payment in it. The tests
 * follow the order of a swap: quote, proposal, acceptance, and what is reported when the outcome
 * isn't known.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Env } from '#/config/env';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { ServerFailure } from '#/core/error/failures';
import { BroadcastUncertainFailure } from '#/core/error/transaction_errors';
import type { Payment } from '#/core/payments/payment';
import { newPayment } from '#/core/payments/testing/new_payment';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import type { IonicSwapTerms } from '#/core/wallet/wallet_capabilities';
import { FakeHttp, type FakeResponse } from '#/platform/http/fake_http';
import { HttpFailure } from '#/platform/http/http_client';
import { SwapPair } from '../../domain/native/swap_pair';
import { SwapQuoteClient } from './swap_quote_client';
import { SwapRepositoryImpl } from './swap_repository_impl';
import type { WireOffer } from './swap_server_wire';

const { btcx, daix, tdUsd, zano } = VerifiedAssets;
/**
 * The numbers come in different forms on purpose of the readers: a text with spaces, a plain
 * number and a time as text must all be understood.
 */
const offer: WireOffer = {
  id: 'offer-1',
  toServerAsset: zano.id,
  toServerAmountBigInt: ' 1000000000000 ',
  toUserAsset: tdUsd.id,
  toUserAmountBigInt: 98_765,
  expiryTime: '1767225600000',
};
const pair = new SwapPair({ from: zano, to: tdUsd });
const proposal = { offerId: 'offer-1', rawProposalHex: 'ab' };
const json = (value: unknown): FakeResponse => ({ body: JSON.stringify(value) });

let answer: (path: string) => FakeResponse;
let asked: string[];
let terms: IonicSwapTerms[];
let now: number;
let stores: number;
let store: () => void;
let sessions: WalletSessionManager;
let payment: Payment;
let repository: SwapRepositoryImpl;
beforeEach(async () => {
  // The address loaded here is where the proposal must send its assets, as the expected
  // `destination` shows.
  await Env.load(async () => 'TD_SWAP_SERVER_ADDRESS=ZxServer');
  answer = () => ({});
  [asked, terms, now, stores] = [[], [], 0, 0];
  store = () => {};
  // The path is noted before `answer` runs, so a request counts as asked even when `answer` throws
  // in place of a response.
  const http = new FakeHttp(({ url }) => {
    const path = new URL(url).pathname;
    asked.push(path);
    return answer(path);
  });
  sessions = new WalletSessionManager();
  sessions.begin('zano_1', FakeLifecycleWallet.opened(CoinType.zano));
  // Made after `begin`, so it belongs to this session. The last test relies on that when it opens
  // another wallet.
  payment = newPayment(sessions);
  repository = new SwapRepositoryImpl({
    client: new SwapQuoteClient(http.clients, 'https://server.example'),
    swaps: {
      generateIonicSwapProposal: async (given) => {
        terms.push(given);
        return 'ab';
      },
    },
    engine: {
      store: async () => {
        // Counted before `store` runs, so an attempt that throws is counted too.
        stores += 1;
        store();
      },
    },
    clock: { now: () => now, elapsed: () => now },
  });
});
// Fake timers and the loaded settings outlive a single test, so both are put back here.
afterEach(async () => {
  vi.useRealTimers();
  await Env.load(async () => '');
});

test('a quote becomes a proposal with exactly its amounts', async () => {
  answer = () => json({ status: 200, payload: offer });
  const quote = await repository.getQuote(1_000_000_000_000n, pair);
  if (!quote.ok) {
    throw new Error(`${quote.failure.message}`);
  }
  // The end itself is already too late: one millisecond before `expiryTime` the quote still holds,
  // at that time it has expired.
  expect([quote.value.isExpired(1767225599999), quote.value.isExpired(1767225600000)]).toEqual([false, true]);
  expect(await repository.generateProposal(quote.value)).toEqual({ ok: true, value: proposal });
  // Both amounts must equal the offer's to the last unit: " 1000000000000 " is given and 98_765
  // received. The fee stands apart and is taken from neither.
  expect(terms).toEqual([
    {
      destination: 'ZxServer',
      fee: 10_000_000_000n,
      giveAmount: 1_000_000_000_000n,
      giveAssetId: zano.id,
      receiveAmount: 98_765n,
      receiveAssetId: tdUsd.id,
    },
  ]);
});

const differentAmount =
  'The swap server quoted a different amount than the one entered. Try again, or enter another amount.';

// The entered amount is 1_000_000_000_000. An offer may ask for 10_000 atomic units more; at
// 10_001 more it is refused. Null in the last column means that the quote is accepted.
test.each([
  [
    'the other way round',
    { toServerAsset: tdUsd.id, toUserAsset: zano.id },
    'Swap offer asset ids do not match',
  ],
  ['a little more', { toServerAmountBigInt: '1000000010000' }, null],
  ['more than that', { toServerAmountBigInt: '1000000010001' }, differentAmount],
  ['half a unit', { toUserAmountBigInt: 1.5 }, 'Swap server sent toUserAmountBigInt as number; expected'],
  ['no end', { expiryTime: 'soon' }, 'Swap server response missing/invalid "expiryTime"'],
])('an offer with %s', async (_, changes, refusal) => {
  // The offer comes without an envelope here, which must be read just like the wrapped one in the
  // test before.
  answer = () => json({ ...offer, ...changes });
  const quote = await repository.getQuote(1_000_000_000_000n, pair);
  expect(quote).toMatchObject(
    refusal ? { failure: { message: expect.stringContaining(refusal) } } : { ok: true },
  );
});

test('a refusal comes with the server’s words', async () => {
  answer = () => json({ status: 404, message: 'No such pair' });
  // Neither asset is tdUSD, so the question goes to the path for other pairs. The 404 comes from
  // the envelope in the body and ends up in the failure with its message.
  expect(await repository.getQuote(1n, new SwapPair({ from: btcx, to: daix }))).toEqual({
    ok: false,
    failure: new ServerFailure('No such pair', 404),
  });
  expect(asked).toEqual(['/request-other-swap-offer']);
});

test('what can be swapped is read anew after half a minute, without strangers under known names', async () => {
  // The first list comes bare, with a 7 among its rows that is to be passed over; the second comes
  // in an envelope.
  answer = (path) =>
    path === '/get-possible-swaps'
      ? json([{ assetName: 'ZANO', assetId: zano.id }, 7])
      : json({
          status: 200,
          payload: [
            { assetName: 'BTCX', assetId: btcx.id, assetNameCounter: 'New', assetIdCounter: 'ab' },
            { assetName: 'Zano', assetId: 'fake', assetNameCounter: 'NEW', assetIdCounter: 'cd' },
          ],
        });
  // At 0 ms both lists are fetched, at 29,999 ms the kept pairs serve, and at 30,000 ms both are
  // fetched again. That makes the four requests expected at the end.
  for (const at of [0, 29_999, 30_000]) {
    now = at;
    const pairs = await repository.getPairs();
    const tickers = ['tdusd', 'zano', 'btcx', 'new', 'daix'];
    // "Zano" with the id "fake" must not replace the known asset of that name, though the other
    // asset of its row is still found under "new". DAIX is in neither list and gives undefined.
    expect(pairs.ok && tickers.map((ticker) => pairs.value.assetByTicker(ticker)?.id)).toEqual([
      tdUsd.id,
      zano.id,
      btcx.id,
      'cd',
      undefined,
    ]);
  }
  expect(asked).toHaveLength(4);
});

/**
 * The outer call picks the kind of failure; the inner function throws it when the request is made.
 */
const noAnswer = (kind: 'receiveTimeout' | 'connectionError') => () => {
  throw new HttpFailure(kind, kind);
};

// What counts is whether the server may have sent the transaction. A timeout, a 202, a 502, a
// cut-off body or a missing id leaves that open. A 400 or 409 says no, and without a connection
// the request didn't arrive.
test.each<[string, () => FakeResponse, 'done' | 'refused' | 'unclear']>([
  ['an id', () => json({ status: 200, payload: { tx_id: 'tx' } }), 'done'],
  ['a bare id', () => json({ payload: 'tx' }), 'done'],
  ['no answer', noAnswer('receiveTimeout'), 'unclear'],
  ['no id', () => json({ status: 200, payload: { tx_id: '' } }), 'unclear'],
  ['half an answer', () => ({ body: '{"payload":{"tx' }), 'unclear'],
  ['a promise', () => json({ status: 202, message: 'Will be done' }), 'unclear'],
  ['a broken server', () => ({ status: 502, body: '<html>' }), 'unclear'],
  ['a refusal', () => json({ status: 409, message: 'Offer expired' }), 'refused'],
  ['a refusal of its own kind', () => ({ status: 400, body: '{"error":"Offer expired"}' }), 'refused'],
  ['no connection', noAnswer('connectionError'), 'refused'],
])('after a proposal: %s', async (_, given, becomes) => {
  vi.useFakeTimers();
  answer = given;
  const recorded: string[] = [];
  const swap = { payment, proposal, record: async (txId: string) => void recorded.push(txId) };
  // Not awaited yet: with fake timers, a wait inside the acceptance would not end until the clock
  // is moved below.
  const accepting = repository.acceptSwap(swap);
  await vi.advanceTimersByTimeAsync(900);
  const accepted = await accepting;
  if (becomes === 'done') {
    expect(accepted).toMatchObject({ value: { txId: 'tx' } });
    // The id is recorded once and the wallet is stored once.
    expect([recorded, stores]).toEqual([['tx'], 1]);
    return;
  }
  // `acceptSwap` may also return null, as it does when another wallet is open, so that is ruled
  // out before the failure is read.
  const failure = accepted && !accepted.ok ? accepted.failure : null;
  // In the unclear cases the failure must be of the uncertain kind, in the refused ones it must
  // not be. No id is recorded in either.
  expect([failure instanceof BroadcastUncertainFailure, recorded]).toEqual([becomes === 'unclear', []]);
  expect(failure?.words).toMatch(/^[A-Z].*\.$/);
});

test('a swap is made, whatever the wallet’s file does', async () => {
  answer = () => json({ payload: { txid: 'tx', status: 'sent' } });
  // By the time of this error the server has confirmed the swap. Reporting a failure would invite
  // a second one, so the result must stay ok.
  store = () => {
    throw new Error('disk full');
  };
  expect(await repository.acceptSwap({ payment, proposal })).toEqual({
    ok: true,
    value: { txId: 'tx', status: 'sent' },
  });
});

test('once another wallet is open, nothing is accepted', async () => {
  // The payment still belongs to the first session. The result is null and not a failure, and no
  // request may have gone out.
  sessions.begin('zano_2', FakeLifecycleWallet.opened(CoinType.zano));
  expect(await repository.acceptSwap({ payment, proposal })).toBeNull();
  expect(asked).toEqual([]);
});
