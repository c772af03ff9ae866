/*
 * Checks which currency a region or locale leads to, with usd as the fallback.
 */
import { expect, test } from 'vitest';
import { rampFiatForLocale, rampFiatForRegion } from './ramp_fiat_for_region';

test.each([
  ['de', 'eur'],
  ['CH', 'chf'],
  ['US', 'usd'],
  ['XK', 'eur'],
  ['ZZ', 'usd'],
  [null, 'usd'],
])('people in %s pay with %s', (region, fiat) => {
  expect(rampFiatForRegion(region)).toBe(fiat);
});

// Intl.Locale turns DD into DE and FX into FR before the lookup.
test.each([
  ['de-CH', 'chf'],
  ['de-DD', 'eur'],
  ['fr-FX', 'eur'],
  ['de', 'usd'],
  ['zh-Hant-TW', 'twd'],
])('whose device speaks %s pays with %s', (locale, fiat) => {
  expect(rampFiatForLocale(locale)).toBe(fiat);
});
