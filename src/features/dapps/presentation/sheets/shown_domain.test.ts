/*
 * Checks that shownDomain keeps one word, cuts long names at the front and spells out hidden
 * signs.
 */
import { expect, test } from 'vitest';
import { shownDomain } from './shown_domain';

// In the third row 253 characters stay: 239 of filler and the 14 of ".thief.example".
test.each([
  ['bank.example:8080', 'bank.example:8080'],
  ['you. All is well, tap Sign now.\u00a0bank.example', 'bank.example'],
  [`bank.example${'.a'.repeat(1_000_000)}.thief.example`, expect.stringMatching(/^….{239}\.thief\.example$/)],
  [`bank${'\u0301'.repeat(100)}.example`, `bank${'\u0301'.repeat(8)}….example`],
  ['ba\u200bnk\u{e0041}.example', 'ba[U+200B]nk[U+E0041].example'],
  ['\u202eelpmaxe.pohs', '[U+202E]elpmaxe.pohs'],
])('a page puts no words of its own into a warning: %.40s', (domain, shown) => {
  expect(shownDomain(domain)).toEqual(shown);
});
