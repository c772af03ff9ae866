/*
 * Checks what `ProviderQuote` reads out of a refusal's words, and that very long words don't slow
 * it down.
 */
import { expect, test } from 'vitest';
import vectors from '../../testing/swap_quotes.json';
import { ProviderQuote } from './provider_quote';

const refused = (error: string, limits: Partial<ProviderQuote> = {}) =>
  new ProviderQuote({ provider: 'a', name: 'A', ok: false, error, ...limits });

test.each(vectors.refusals)('“$error”', ({ error, max, min, pair, rateType, receiveAmount }) => {
  // JSON has no bigint. A limit above zero matters here: it keeps `isPairUnsupported` false
  // whatever the words say.
  const limits = { min: min === undefined ? null : BigInt(min), max: max === undefined ? null : BigInt(max) };
  const quote = refused(error, limits);
  expect([quote.unsupportedRateType, quote.refusesReceiveAmount, quote.isPairUnsupported]).toEqual([
    rateType,
    receiveAmount,
    pair,
  ]);
});

test('a refusal of any length is read at once', () => {
  const started = performance.now();
  // "unavailable" in front makes the pair patterns run too, instead of ending at the first check.
  for (const words of ['a'.repeat(100_000), 'reverse '.repeat(20_000), 'a/'.repeat(50_000)]) {
    expect(refused(`unavailable ${words}`).isPairUnsupported).toBe(false);
  }
  expect(performance.now() - started).toBeLessThan(200);
});
