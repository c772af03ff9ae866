/*
 * Checks the PIN and phrase validators by the message each input gets, null meaning accepted.
 */
import { expect, test } from 'vitest';
import { CoinType } from '../coins/coin_type';
import { Validators } from './validators';

test.each([
  ['123456', true],
  ['12345', false],
  ['1234567', false],
  ['12345a', false],
  ['123456\n', false],
  ['١٢٣٤٥٦', false],
])('PIN "%s"', (pin, isValid) => {
  expect(Validators.pin(pin)).toBe(isValid ? null : 'Enter a 6-digit PIN');
});

test.each([
  [0, CoinType.zano, 'Recovery phrase is required'],
  [12, CoinType.bitcoin, null],
  [13, CoinType.bitcoin, 'Recovery phrase must be 12, 15, 18, 21, or 24 words (you entered 13)'],
  [25, CoinType.monero, null],
  [26, CoinType.zano, null],
  [12, CoinType.zano, 'Recovery phrase must be 24–26 words (you entered 12)'],
  [27, CoinType.monero, 'Recovery phrase must be 24–26 words (you entered 27)'],
])('a phrase of %i words for %s', (count, coin, message) => {
  // Each word is followed by a space, a tab and a newline, and the text starts with white space,
  // so the count is right only if runs split once and empty pieces at the ends are dropped.
  expect(Validators.seedPhrase(`\n ${'word \t\n'.repeat(count)}`, coin)).toBe(message);
});

test('no trace of a phrase stays with the regular expressions', () => {
  expect(Validators.seedWords('zoo zoo wrong')).toHaveLength(3);
  expect(RegExp.input).not.toContain('zoo');
});
