/*
 * Pins down how decimals are read, compared, rounded and turned into atomic units, mostly by their
 * one canonical text.
 */
import { expect, test } from 'vitest';
import { Decimal } from './decimal';

// "1e999999999" is short enough to parse and falls by its size, before any such power is computed;
// the million nines fall by their length.
test.each([
  [' 0.10 ', '0.1'],
  ['1e-7', '0.0000001'],
  ['2.5E+3', '2500'],
  ['5.', '5'],
  ['-0', '0'],
  ['-0.5', '-0.5'],
  ['123456789012345678901234567890.123456789012345678', '123456789012345678901234567890.123456789012345678'],
  ['', null],
  ['0x10', null],
  ['Infinity', null],
  ['1,000', null],
  ['1e999999999', null],
  ['9'.repeat(1_000_000), null],
])('%.40s is %s', (text, number) => {
  expect(Decimal.read(text)?.text ?? null).toBe(number);
});

test('amounts are the same however they were written, and are compared exactly', () => {
  expect(Decimal.read('0.10')).toEqual(Decimal.read('1e-1'));
  // They differ in the nineteenth place, where ordinary numbers would be equal.
  const [a, b] = ['0.1000000000000000001', '0.1'].map((text) => Decimal.read(text) as Decimal);
  expect([a?.isBelow(b as Decimal), b?.isBelow(a as Decimal), b?.isBelow(b)]).toEqual([false, true, false]);
});

test.each([
  ['20.5', 0, '21', '20'],
  ['0.123456', 3, '0.124', '0.123'],
  ['7', 2, '7', '7'],
])('%s with %i digits is %s at least and %s at most', (text, places, up, down) => {
  const number = Decimal.read(text);
  expect([`${number?.roundedUp(places)}`, `${number?.roundedDown(places)}`]).toEqual([up, down]);
});

test('an amount with more digits than the coin has is none of it', () => {
  expect(Decimal.read('0.00000001')?.toAtomic(8)).toBe(1n);
  // Nine places don't fit a coin with eight, and the result is null rather than a rounded amount.
  expect(Decimal.read('0.000000001')?.toAtomic(8)).toBeNull();
  expect(Decimal.read('-1')?.toAtomic(8)).toBeNull();
  expect(`${Decimal.ofAtomic(150_000_000n, 8)}`).toBe('1.5');
});
