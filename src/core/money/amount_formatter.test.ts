/*
 * Pins down how atomic units become text and text becomes atomic units. Formatting cuts digits off
 * and so can't be undone in general, which is why `format` and `parse` have separate tables. Units
 * with 2 and 0 decimals stand beside the coins, since the formatter needs nothing of a unit but
 * `decimals`.
 */
import { expect, test } from 'vitest';
import { CoinType } from '../coins/coin_type';
import { type AmountFormatOptions, AmountFormatter } from './amount_formatter';

const { zano, ethereum, bitcoin } = CoinType;
const cents = { decimals: 2 };
const whole = { decimals: 0 };

// 12_345n wei has its first nonzero digit at index 13 of the fraction, beyond the 4 digits shown
// by default, so 13 + 3 = 16 digits stay and "45" is cut. 1_000_000_001_500n gets no such
// widening, because its whole part isn't zero.
test.each<[bigint, { decimals: number }, AmountFormatOptions, string]>([
  [1_234_567_890_000n, zano, {}, '1.2345'],
  [1_999_999_999_999n, zano, {}, '1.9999'],
  [1_000_000_000_000n, zano, {}, '1'],
  [1_000_000_001_500n, zano, {}, '1'],
  [0n, zano, {}, '0'],
  [1_500n, zano, {}, '0.0000000015'],
  [1n, ethereum, {}, '0.000000000000000001'],
  [123n, ethereum, {}, '0.000000000000000123'],
  [12_345n, ethereum, {}, '0.0000000000000123'],
  [123_456_789_012_345_678_901_234_567n, ethereum, { group: true }, '123,456,789.0123'],
  [12_345_678n, bitcoin, {}, '0.12345678'],
  [12_345_678n, bitcoin, { displayDecimals: 2 }, '0.12'],
  [12_345_678n, bitcoin, { displayDecimals: 20 }, '0.12345678'],
  [99_999_999n, bitcoin, { displayDecimals: 0 }, '0'],
  [123_456_750n, cents, { group: true }, '1,234,567.5'],
  [-12_345_600n, cents, { group: true }, '-123,456'],
  [-5n, cents, {}, '-0.05'],
  [100n, whole, {}, '100'],
])('%s with %o and %o reads as %s', (amount, unit, options, text) => {
  expect(AmountFormatter.format(amount, unit, options)).toBe(text);
});

// Either side of the point may be empty: "." with 2 decimals is padded to "00", which is 0n.
test.each<[string, { decimals: number }, bigint]>([
  [' 1,234.50 ', cents, 123_450n],
  ['1.', cents, 100n],
  ['.5', cents, 50n],
  ['.', cents, 0n],
  ['-0.5', cents, -50n],
  ['+7', whole, 7n],
  ['123456789.012345678901234567', ethereum, 123_456_789_012_345_678_901_234_567n],
])('"%s" with %o is %s', (text, unit, amount) => {
  expect(AmountFormatter.parse(text, unit)).toBe(amount);
});

// The order of the checks picks the message: "1.234,56" has a single point, so it fails only at
// the comma in its fraction. Messages quote the text untrimmed.
test.each([
  [' ', 'Amount is empty'],
  ['-,', 'Amount has no digits'],
  [' 1.2.3', 'Invalid amount " 1.2.3": multiple decimal points'],
  ['1e5', 'Invalid amount "1e5": non-numeric characters'],
  ['0x10', 'Invalid amount "0x10": non-numeric characters'],
  ['- 5', 'Invalid amount "- 5": non-numeric characters'],
  ['0,05', 'Invalid amount "0,05": non-numeric characters'],
  ['0,050', 'Invalid amount "0,050": non-numeric characters'],
  ['1.234,56', 'Invalid amount "1.234,56": non-numeric characters'],
  ['٣', 'Invalid amount "٣": non-numeric characters'],
  ['0.123', 'Invalid amount "0.123": more than 2 decimal places would lose precision'],
])('"%s" is refused', (text, message) => {
  expect(() => AmountFormatter.parse(text, cents)).toThrow(
    expect.objectContaining({ name: 'FormatException', message }),
  );
});

test('a total hides no digit that one of its amounts shows', () => {
  // 1_500n alone shows 10 decimals, more than the default 4, so the total gets 10 as well.
  expect(AmountFormatter.formatTotal([1_000_000_000_000n, 1_500n], zano)).toBe('1.0000000015');
  expect(AmountFormatter.formatTotal([1_234_000_000_000_000n, 56_789_000_000n], zano)).toBe('1,234.0567');
  expect(AmountFormatter.formatTotal([], zano)).toBe('0');
});

test('whole units for dollar values', () => {
  expect(AmountFormatter.toDouble(1_500_000_000_000_000_000n, ethereum)).toBe(1.5);
});
