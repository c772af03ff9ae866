// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { kAmountInputFormatters } from '#/core/money/amount_input_formatters';
import { formatEdit } from './format_edit';

// The bar marks the caret and is never part of the text. In the third row nothing is refused, so
// the field is left untouched.
test.each([
  { before: '12.5', typed: '1x|2.5', after: '1|2.5' },
  { before: '12.5', typed: '1.|2.5', after: '1|2.5' },
  { before: '12.5', typed: '19|2.5', after: '19|2.5' },
])('$before edited to $typed is $after', ({ before, typed, after }) => {
  const field = document.createElement('input');
  field.value = typed.replace('|', '');
  field.setSelectionRange(typed.indexOf('|'), typed.indexOf('|'));
  // For "1x|2.5" three characters lie behind the caret; the text that is left has four, so the
  // caret goes to 4 - 3 = 1.
  expect(formatEdit(field, before, kAmountInputFormatters)).toBe(after.replace('|', ''));
  expect([field.value, field.selectionStart]).toEqual([after.replace('|', ''), after.indexOf('|')]);
});
