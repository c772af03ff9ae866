/*
 * Covers the keypad text from entry to display: single keys, numbers taken from pasted text, and
 * grouping.
 */
import { expect, test } from 'vitest';
import { applyKeypadKey, groupKeypadInput, type KeypadKey, keypadInputFrom } from './keypad_input';

/**
 * Exactly the most whole digits that the keypad takes: one more is refused, while a point and
 * decimals still fit.
 */
const sixteen = '1234567890123456';

test.each<[string, KeypadKey, number, string]>([
  ['', 'zero', 2, '0'],
  ['0', 'zero', 2, '0'],
  ['0', 'seven', 2, '7'],
  ['0.', 'zero', 2, '0.0'],
  ['', 'decimal', 2, '0.'],
  ['1.2', 'decimal', 2, '1.2'],
  ['1', 'decimal', 0, '1'],
  ['1.23', 'four', 2, '1.23'],
  [sixteen, 'one', 2, sixteen],
  [sixteen, 'decimal', 2, `${sixteen}.`],
  [`${sixteen}.`, 'one', 2, `${sixteen}.1`],
  ['', 'backspace', 2, ''],
  ['1.', 'backspace', 2, '1'],
  ['1.2', 'clear', 2, ''],
])('"%s" and the key "%s" with %i decimals give "%s"', (text, key, maxDecimals, result) => {
  expect(applyKeypadKey(text, key, maxDecimals)).toBe(result);
});

// An empty result is a refusal. "5 of 10" and "1e3" hold two numbers each; "1.234,56" is one, but
// its comma becomes a second point, and the formatter falls back to the empty old text.
test.each([
  ['$ 1,234.5678', 2, '1234.56'],
  ['0,05 BTC', 8, '0.05'],
  ['approx. 1 234 567,5', 8, '1234567.5'],
  ['-007.50', 8, '7.50'],
  ['.5', 8, '0.5'],
  ['1.5', 0, '1'],
  ['1.234,56', 8, ''],
  ['1.2.3', 8, ''],
  ['5 of 10', 8, ''],
  ['1e3', 8, ''],
  [`${sixteen}7`, 8, ''],
  ['none', 8, ''],
])('pasted "%s" with %i decimals gives "%s"', (text, maxDecimals, result) => {
  expect(keypadInputFrom(text, maxDecimals)).toBe(result);
});

// Only the digits before the point are grouped.
test.each([
  ['', ''],
  ['123', '123'],
  ['1234.', '1,234.'],
  ['1234567.123456', '1,234,567.123456'],
])('"%s" is shown as "%s"', (text, shown) => {
  expect(groupKeypadInput(text)).toBe(shown);
});
