/*
 * Checks the padded length and the first bytes against stored vectors, and that unpadding gives
 * the content back.
 */
import { hex } from '@scure/base';
import { expect, test } from 'vitest';
import { padding } from '../testing/keys.json';
import { padSection, unpadSection } from './section_padding';

test.each(padding)('$length bytes take $padded', ({ length, padded, start }) => {
  const plaintext = new Uint8Array(length).fill(1);
  const section = padSection(plaintext, 'a');
  expect(section).toHaveLength(padded);
  // Six bytes show the length prefix of four and the first two after it: 00000002 and 0101 for a
  // content of two bytes.
  expect(hex.encode(section.slice(0, 6))).toBe(start);
  expect(unpadSection(section, 'a')).toEqual(plaintext);
});

test('the section of the decoys is as long without any as with eight', () => {
  // With the prefix these are 6 and 8,004 bytes, and both fit into the fixed 16 * 1024 = 16,384.
  const lengths = [2, 8_000].map((length) => padSection(new Uint8Array(length), 'decoy_seeds').length);
  expect(new Set(lengths).size).toBe(1);
});
