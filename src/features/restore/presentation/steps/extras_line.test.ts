/*
 * Pins the sentence for no, one, two and three sections, and that the order of the input doesn't
 * matter.
 */
import { expect, test } from 'vitest';
import { extrasLine } from './extras_line';

test.each([
  [[], null],
  [['swaps'], 'Also restores your swap history.'],
  [['asset_order', 'preferences'], 'Also restores your settings.'],
  [['preferences', 'swaps', 'contacts'], 'Also restores your contacts, swap history and settings.'],
])('%j: %s', (sections, line) => {
  expect(extrasLine(sections)).toBe(line);
});
