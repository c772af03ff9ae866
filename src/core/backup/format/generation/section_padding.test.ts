import { hex } from '@scure/base';
import { expect, test } from 'vitest';
import { padding } from '../testing/keys.json';
import { padSection, unpadSection } from './section_padding';

test.each(padding)('$length bytes take $padded', ({ length, padded, start }) => {
  const plaintext = new Uint8Array(length).fill(1);
  const section = padSection(plaintext);
  expect(section).toHaveLength(padded);
  expect(hex.encode(section.slice(0, 6))).toBe(start);
  expect(unpadSection(section, 'a')).toEqual(plaintext);
});
