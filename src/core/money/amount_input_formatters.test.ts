/*
 * Sends each edit through the whole chain of formatters and checks the text that remains.
 */
import { expect, test } from 'vitest';
import { kAmountInputFormatters } from './amount_input_formatters';

test.each([
  ['1', '1.5', '1.5'],
  ['2', '2,', '2.'],
  ['1.5', '1.5,', '1.5'],
  ['', '1 234,50 €', '1234.50'],
  ['', '$1,234.5', '1234.5'],
  ['', '1,234,567', '1234567'],
  ['', '0,005', '0.005'],
  ['7', '1.234,50', '7'],
  ['1.5', '1.5.', '1.5'],
  ['1.5', '1.a5.', '1.5'],
])('"%s" edited to "%s" becomes "%s"', (before, typed, after) => {
  const result = kAmountInputFormatters.reduce(
    (text, formatter) => formatter.formatEditUpdate(before, text),
    typed,
  );
  expect(result).toBe(after);
});
