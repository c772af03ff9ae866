import { expect, test } from 'vitest';
import { kAmountInputFormatters } from './amount_input_formatters';

test.each([
  ['1', '1.5', '1.5'],
  ['1', '1 234,50 €', '123450'],
  ['1.5', '1.5.', '1.5'],
  ['1.5', '1.a5.', '1.5'],
])('"%s" edited to "%s" becomes "%s"', (before, typed, after) => {
  const result = kAmountInputFormatters.reduce(
    (text, formatter) => formatter.formatEditUpdate(before, text),
    typed,
  );
  expect(result).toBe(after);
});
