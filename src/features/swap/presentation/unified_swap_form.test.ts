/*
 * Drives the swap form through its events and checks the state that follows, with fake timers and
 * scripted answers in place of servers. A fresh harness and a started swap on Ethereum are made
 * before each test and shared through two variables. A test usually sends events, changes what the
 * harness answers, lets time pass, and then reads the state. Answers have to be replaced before
 * the event that asks for them, since a question already asked keeps its old answer.
 */
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import { NetworkFailure } from '#/core/error/failures';
import { fail, ok, type Result } from '#/core/error/result';
import { settings } from '#/core/preferences/settings';
import { knownAsset } from '#/core/swaps/testing/known_asset';
import { ProviderQuote } from '../domain/quotes/provider_quote';
import type { GetProviderQuotesParams } from '../domain/use_cases/get_provider_quotes';
import { loadAddressRules, newSwap } from '../testing/new_swap';
import type { UnifiedSwapBloc } from './unified_swap_bloc';
import {
  UnifiedSwapAmountChanged,
  UnifiedSwapAmountSideChanged,
  UnifiedSwapAssetSelected,
  UnifiedSwapDenominationChanged,
  UnifiedSwapDestinationChanged,
  UnifiedSwapFlipped,
  UnifiedSwapMaxRequested,
  UnifiedSwapPricesRequested,
  UnifiedSwapRateTypeChanged,
  UnifiedSwapReviewRequested,
} from './unified_swap_event';

const { ethereum, zano } = CoinType;
const oneEther = 10n ** 18n;

let app: ReturnType<typeof newSwap>;
let swap: UnifiedSwapBloc;
beforeAll(loadAddressRules);
// The fake timers come first, so that whatever the swap schedules while it starts is already under
// the test's control.
beforeEach(async () => {
  vi.useFakeTimers();
  await open(ethereum);
});
afterEach(() => void vi.useRealTimers());

/**
 * Replaces both shared variables. The price is set before the swap begins; a test that changes it
 * later has to send a price request before the form counts with it.
 */
async function open(coin: CoinType): Promise<void> {
  app = newSwap(coin);
  app.usdPrices.set(nativeAsset(coin).id, 2_000);
  swap = await app.begin();
}

type Quotes = Result<readonly ProviderQuote[]>;

/** The answers come when the test wants. */
function holdQuotes(): {
  readonly order: GetProviderQuotesParams;
  readonly answer: PromiseWithResolvers<Quotes>;
}[] {
  // This list is returned while still empty and grows with each question, so a test can look up an
  // answer after sending its events. Questions asked before this call are not in it.
  const questions: ReturnType<typeof holdQuotes> = [];
  app.answers.quotes = (order) => {
    const answer = Promise.withResolvers<Quotes>();
    questions.push({ order, answer });
    return answer.promise;
  };
  return questions;
}

/**
 * A usable floating quote unless told otherwise. The given fields are spread last, so they win
 * over the defaults.
 */
const quoteOf = (fields: Partial<ProviderQuote>) =>
  new ProviderQuote({
    provider: 'swift',
    name: 'Swift',
    ok: true,
    amountTo: 5n,
    rateType: 'float',
    ...fields,
  });

test('the quote for one amount confirms no other', async () => {
  await app.send(
    swap,
    new UnifiedSwapDestinationChanged({ address: sampleAddresses.bitcoin }),
    new UnifiedSwapAmountChanged({ text: '1' }),
  );
  expect(swap.state.canConfirm).toBe(true);
  const questions = holdQuotes();
  // The review is requested while the question for 9 is still open. The quote for 1 must not carry
  // it through, so the form stays where it is.
  await app.send(swap, new UnifiedSwapAmountChanged({ text: '9' }), new UnifiedSwapReviewRequested());
  expect(swap.state).toMatchObject({ status: 'form', quoting: true, canConfirm: false });
  questions[0]?.answer.resolve(ok([quoteOf({})]));
  await app.pass();
  await app.send(swap, new UnifiedSwapReviewRequested());
  expect(swap.state.status).toBe('review');
});

// At 2,000 dollars a coin, 2000 dollars are 1 ether; at 1,000 they are 2 ether. The typed dollars
// stay and the atomic amount moves, so the old quote no longer fits and exactly one new question,
// for 2 ether, is expected.
test('a new price makes another amount of the same dollars, which is quoted anew', async () => {
  await app.send(
    swap,
    new UnifiedSwapDenominationChanged({ denomination: 'fiat' }),
    new UnifiedSwapAmountChanged({ text: '2000' }),
    new UnifiedSwapDestinationChanged({ address: sampleAddresses.bitcoin }),
  );
  expect(swap.state).toMatchObject({ canConfirm: true, amountAtomic: oneEther });
  const questions = holdQuotes();
  app.usdPrices.set(nativeAsset(ethereum).id, 1_000);
  await app.send(swap, new UnifiedSwapPricesRequested());
  expect(questions.map(({ order }) => order)).toEqual([expect.objectContaining({ amount: 2n * oneEther })]);
  expect(swap.state.canConfirm).toBe(false);
});

test.each(['', '2'])('only the answer to the last question appears, also after “%s”', async (text) => {
  const questions = holdQuotes();
  await app.send(swap, new UnifiedSwapAmountChanged({ text: '1' }), new UnifiedSwapAmountChanged({ text }));
  // This answer comes after the amount has changed. It is dropped in both cases: after “2” the
  // form still waits for the newer question, and after an empty text it waits for nothing.
  questions[0]?.answer.resolve(ok([quoteOf({})]));
  await app.pass();
  expect(swap.state).toMatchObject({ quotes: [], quoting: text !== '' });
});

/**
 * These refusals differ only in their wording, and the form picks its hint from that. The third
 * contains “unavailable” and still must not be taken for a missing kind of rate.
 */
const noFixed = quoteOf({ ok: false, error: 'Fixed rate is not available' });
const noFloating = quoteOf({ ok: false, error: 'Floating rates are not supported' });
const noPair = quoteOf({ ok: false, error: 'No such pair, unavailable' });
const noReceiving = quoteOf({ ok: false, error: 'Receive amount is not supported' });

// Each row holds a name, the answer and the sentence expected. A provider's own words win over the
// general sentence, even from second place, and have their white space tidied. A refusal that
// carries a minimum gets the general sentence. A million letters are cut to 299 and an ellipsis,
// 300 characters in all.
test.each<[string, Quotes, string]>([
  ['nobody', ok([]), 'No provider supports this pair right now.'],
  ['no fixed rate', ok([noFixed]), 'No fixed-rate quote for this pair. Switch to a floating rate.'],
  [
    'no receive amount',
    ok([noReceiving]),
    'No provider quotes this pair by the amount you receive. Type the amount to pay instead.',
  ],
  ['no pair', ok([noPair]), 'No provider can quote this pair right now. Try a different amount or pair.'],
  ['own words', ok([noPair, quoteOf({ ok: false, error: ' Try\n later ' })]), 'Try later'],
  [
    'limits',
    ok([quoteOf({ ok: false, error: 'Too little', min: 5n })]),
    'No provider can quote this pair right now. Try a different amount or pair.',
  ],
  ['endless words', ok([quoteOf({ ok: false, error: 'a'.repeat(1e6) })]), `${'a'.repeat(299)}…`],
  [
    'no server',
    fail(new NetworkFailure('Could not reach the swap server')),
    'Could not reach the swap server',
  ],
])('what the form says: %s', async (_, answer, words) => {
  app.answers.quotes = async () => answer;
  await app.send(swap, new UnifiedSwapAmountChanged({ text: '1' }));
  expect(swap.state.quoteError).toBe(words);
});

test('a price is asked anew after a minute, when the connection returns, and before a review', async () => {
  const priced = (amountTo: bigint) => async () => ok([quoteOf({ amountTo })]);
  const arriving = () => swap.state.selectedQuote?.amountTo;
  await app.send(
    swap,
    new UnifiedSwapAmountChanged({ text: '1' }),
    new UnifiedSwapDestinationChanged({ address: sampleAddresses.bitcoin }),
  );
  // From here on answers are held, so the question asked after a minute stays open and the state
  // during the wait can be seen.
  const questions = holdQuotes();
  await app.pass(60_000);
  expect(swap.state).toMatchObject({ quoting: false, canConfirm: true }); // No tap is lost meanwhile.
  // A failed renewal takes the old price away, so nothing outdated can be confirmed.
  questions[0]?.answer.resolve(fail(new NetworkFailure('offline')));
  await app.pass();
  expect(swap.state).toMatchObject({ quotes: [], canConfirm: false });
  app.connectivity.change('none');
  // The new answer is in place before the connection returns, because the return itself asks the
  // question.
  app.answers.quotes = priced(6n);
  app.connectivity.change('wifi');
  await app.pass();
  expect(arriving()).toBe(6n);
  app.answers.quotes = priced(7n);
  // Only the clock moves here, and no timer fires. The review therefore has to notice the age of
  // the price by itself and fetch 7 in place of 6.
  app.clock.advance(60_000); // Timers stand still while the device sleeps.
  await app.send(swap, new UnifiedSwapReviewRequested());
  expect([swap.state.status, arriving()]).toEqual(['review', 7n]);
});

test('the kind of rate changes once by itself, unless the user has chosen it', async () => {
  const asked: string[] = [];
  // Both kinds of rate are refused, which would lead to an endless change to and fro if the form
  // could switch more than once.
  app.answers.quotes = async ({ rateType }) => {
    asked.push(rateType);
    return ok([rateType === 'float' ? noFloating : noFixed]);
  };
  await app.send(swap, new UnifiedSwapAmountChanged({ text: '1' }));
  expect([asked, swap.state.rateType]).toEqual([['float', 'fixed'], 'fixed']);
  // The automatic change stays in this form's state. The stored preference is still the floating
  // rate.
  expect(settings.swapRate.read(app.preferences)).toBe('float');
  await app.send(swap, new UnifiedSwapRateTypeChanged({ rateType: 'float' }));
  // The user's choice costs one more question, the third. It is refused too, yet the rate stays
  // floating.
  expect([asked.length, swap.state.rateType]).toEqual([3, 'float']);
});

test('a choice that can’t be stored counts all the same', async () => {
  app.preferences.fail = () => new Error('ENOSPC');
  await app.send(
    swap,
    new UnifiedSwapRateTypeChanged({ rateType: 'fixed' }),
    new UnifiedSwapDenominationChanged({ denomination: 'fiat' }),
  );
  expect(swap.state).toMatchObject({ rateType: 'fixed', amountDenomination: 'fiat' });
});

test('what arrives can be typed at a fixed rate, and then the provider says what is paid', async () => {
  await app.send(
    swap,
    new UnifiedSwapAmountChanged({ text: '1' }),
    new UnifiedSwapAmountSideChanged({ side: 'receive' }),
  );
  // At a floating rate the request to type the receiving side is ignored.
  expect(swap.state.amountSide).toBe('send');
  await app.send(
    swap,
    new UnifiedSwapRateTypeChanged({ rateType: 'fixed' }),
    new UnifiedSwapAmountSideChanged({ side: 'receive' }),
    new UnifiedSwapAmountChanged({ text: '4' }),
  );
  expect(swap.state).toMatchObject({ amountSide: 'receive', amountAtomic: 200_000_000n });
  // These are the 200,000,000 atomic units from above, divided by 10^18. Back at a floating rate,
  // the amount paid takes the place of the typed 4.
  const amountText = '0.0000000002';
  await app.send(swap, new UnifiedSwapRateTypeChanged({ rateType: 'float' }));
  expect(swap.state).toMatchObject({ amountSide: 'send', amountText });
});

test('the maximum leaves the fee, and doesn’t come late', async () => {
  await app.send(swap, new UnifiedSwapMaxRequested());
  const max = Number(swap.state.amountText);
  expect([max < 10, max > 9.99]).toEqual([true, true]);

  await app.send(swap, new UnifiedSwapDestinationChanged({ address: sampleAddresses.bitcoin }));
  // Holds back the fee rates that the maximum needs. They arrive only once the review is open, and
  // must not replace the 1 under the user's eyes.
  const rates = app.wallet.holdNext('estimateFeeRates');
  await app.send(swap, new UnifiedSwapAmountChanged({ text: '1' }), new UnifiedSwapMaxRequested());
  await app.send(swap, new UnifiedSwapReviewRequested());
  rates.resolve();
  await app.pass();
  expect(swap.state).toMatchObject({ status: 'review', amountText: '1' });
});

// Turning coins into dollars and back can gain a little. If 1 ZANO at 12.3479 were rounded up to
// 12.35 dollars, it would come back as about 1.00017 ZANO, more than there is.
test('the whole balance is never more than there is, also in dollars', async () => {
  await open(zano);
  app.usdPrices.set(nativeAsset(zano).id, 12.3479);
  await app.send(
    swap,
    new UnifiedSwapPricesRequested(),
    new UnifiedSwapMaxRequested(),
    new UnifiedSwapDenominationChanged({ denomination: 'fiat' }),
  );
  expect(swap.state).toMatchObject({ amountDenomination: 'fiat', insufficientBalance: false });
  const { amountAtomic, maxSpendableAtomic } = swap.state;
  expect(amountAtomic).toBeLessThanOrEqual(maxSpendableAtomic ?? 0n);
});

test('a wrong address can’t be confirmed while the next letter of it is looked at', async () => {
  await app.send(swap, new UnifiedSwapDestinationChanged({ address: 'n' }));
  const verdicts: boolean[] = [];
  const cancel = swap.addListener(() => verdicts.push(swap.state.destinationValid));
  await app.send(swap, new UnifiedSwapDestinationChanged({ address: 'no' }));
  // The set also proves that the listener was called at all, since an empty one would not match.
  // No state in between may show the address as valid.
  expect(new Set(verdicts)).toEqual(new Set([false]));
  await app.send(swap, new UnifiedSwapDestinationChanged({ address: sampleAddresses.bitcoin }));
  expect(verdicts.at(-1)).toBe(true);
  cancel();
});

// Choosing XMR as the paid side puts ETH on the receiving side, and the address typed for the
// former coin goes. Flipping exchanges the two sides and keeps the amount.
test('a change of the pair empties what belonged to the old one', async () => {
  await app.send(
    swap,
    new UnifiedSwapAmountChanged({ text: '1' }),
    new UnifiedSwapDestinationChanged({ address: 'no address' }),
  );
  expect(swap.state).toMatchObject({ destinationAddressOk: false, destinationValid: false });
  await app.send(swap, new UnifiedSwapAssetSelected({ asset: knownAsset('XMR:XMR'), isFrom: true }));
  expect(swap.state).toMatchObject({
    from: knownAsset('XMR:XMR'),
    to: knownAsset('ETH:ETH'),
    destinationAddress: '',
  });
  await app.send(swap, new UnifiedSwapFlipped());
  expect(swap.state).toMatchObject({
    from: knownAsset('ETH:ETH'),
    to: knownAsset('XMR:XMR'),
    amountText: '1',
  });
});
