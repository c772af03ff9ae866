/*
 * Checks in which order `fitAddressLine` gives things up as room shrinks, with a character count
 * in place of measured pixels.
 */
import { expect, test } from 'vitest';
import type { AddressParts } from './address_parts';
import { fitAddressLine } from './fit_address_line';

/**
 * 42 characters, and 54 with the prefix, so a room of 53 is the first that costs the prefix.
 */
const body = 'qpm2qsznhks23z7629mms6s4cwef74vcwvy22gdx6a';
const address = `bitcoincash:${body}`;

/** As a person reads it, with the emphasis in brackets. */
function lineOf(text: string, emphasisChars: number, room: number): string {
  const lengthOf = ({ prefix, head, middle, tail }: AddressParts) => (prefix + head + middle + tail).length;
  const { prefix, head, middle, tail } = fitAddressLine(text, emphasisChars, (it) => lengthOf(it) <= room);
  return `${prefix}[${head}]${middle}[${tail}]`;
}

// In a room of 20 the search ends at 9 kept characters: 2 × 9 + 1 is 19, while 10 would need 21.
// The minimum of 4 wins over the room, so "abcd…fghi" takes 9 where only 8 fit.
test.each([
  ['everything', address, 6, 54, 'bitcoincash:[qpm2qs]znhks23z7629mms6s4cwef74vcwvy2[2gdx6a]'],
  ['all but the prefix', address, 6, 53, '[qpm2qs]znhks23z7629mms6s4cwef74vcwvy2[2gdx6a]'],
  ['as much as fits, alike at both ends', address, 6, 20, '[qpm2qs]znh…vy2[2gdx6a]'],
  ['at least 4 at each end', address, 6, 3, '[qpm2]…[dx6a]'],
  ['no emphasis', address, 0, 9, '[]qpm2…dx6a[]'],
  ['one character left out', 'abcdefghi', 0, 8, '[]abcd…fghi[]'],
  ['a short body is never cut', 'abcdefgh', 6, 2, '[abcd][efgh]'],
  ['nothing', '', 6, 0, '[][]'],
])('a line shows %s', (_, text, emphasisChars, room, expected) => {
  expect(lineOf(text, emphasisChars, room)).toBe(expected);
});
