/*
 * Drives the polling of `VerifySellDeposit` on fake timers, so a minute of waiting takes no real
 * time. Each test fills `answers`, which the fake repository hands out in order, and `askedAt`
 * notes the second of each request.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import { NetworkFailure } from '#/core/error/failures';
import { fail, ok, type Result } from '#/core/error/result';
import { loadAddressRules } from '#/features/swap/testing/new_swap';
import { rampOrderAnswer } from '../../testing/ramp_order_answer';
import { sampleRampOrder } from '../../testing/sample_ramp';
import { RampAssets } from '../ramp_assets';
import { RampDepositTimeoutFailure } from '../ramp_failures';
import type { RampOrder } from '../ramp_order';
import { VerifySellDeposit } from './verify_sell_deposit';

const coin = CoinType.bitcoin;
const record = sampleRampOrder(coin);
const [asset] = RampAssets.assetsFor(coin);
/**
 * An order without an address, which keeps the loop going.
 */
const waiting = ok(rampOrderAnswer(record, null));
const complete = ok(rampOrderAnswer(record, sampleAddresses.bitcoin));

let answers: Result<RampOrder | null>[];
let askedAt: number[];
let isWanted: boolean;
beforeEach(async () => {
  // The rules are loaded before the timers are faked, so that loading them doesn't hang on a
  // stopped clock.
  await loadAddressRules();
  vi.useFakeTimers({ now: 0 });
  [answers, askedAt, isWanted] = [[], [], true];
});
afterEach(() => vi.useRealTimers());

async function verify(waitMs: number) {
  const order = async () => {
    askedAt.push(Date.now() / 1_000);
    // Once the list is used up, the order just goes on waiting.
    return answers.shift() ?? waiting;
  };
  const verifying = new VerifySellDeposit({ repository: { order }, clock: { elapsed: () => Date.now() } });
  const verified = asset && verifying.call({ record, coin, asset, result: null, isWanted: () => isWanted });
  // The call has to be started but not awaited before this, since its delays end only as the fake
  // time moves.
  await vi.advanceTimersByTimeAsync(waitMs);
  return verified;
}

test('asks until MoonPay names its address', async () => {
  answers = [fail(new NetworkFailure('offline')), ok(null), waiting, complete];
  expect(await verify(9_000)).toMatchObject({ ok: true, value: { address: sampleAddresses.bitcoin } });
  // A failed request, an unknown order and a missing address each cost one round of three seconds.
  expect(askedAt).toEqual([0, 3, 6, 9]);
});

test('gives up after a minute, or when nobody waits any more', async () => {
  expect(await verify(60_000)).toStrictEqual(fail(new RampDepositTimeoutFailure()));
  // Requests at 0, 3, 6 and so on up to 60 make 21, as the deadline is looked at after a request.
  expect([askedAt.length, askedAt.at(-1)]).toEqual([21, 60]);
  askedAt = [];
  isWanted = false;
  await verify(60_000);
  // `isWanted` is also looked at after the request, so one still goes out.
  expect(askedAt).toHaveLength(1);
});

// The first order is still in `awaitingDeposit`, so its hash alone must stop the sale.
test.each([
  [{ depositHash: 'tx', state: 'awaitingDeposit' }, 'MoonPay has already received a deposit for this sell'],
  [{ state: 'failed' }, 'The sell is no longer waiting for a deposit'],
])('a sale with %j gets no coins', async (changes, message) => {
  answers = [ok(rampOrderAnswer(record, sampleAddresses.bitcoin, changes))];
  expect(await verify(0)).toMatchObject({
    ok: false,
    failure: { message, state: changes.state },
  });
});
