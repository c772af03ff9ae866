/*
 * Pins how a typed alias is normalised, which message a refused registration gets, and how atomic
 * amounts read as decimals.
 */
import { expect, test } from 'vitest';
import { atomicToZanoString, normalizeAlias, validateAliasForRegistration } from './alias_format';

// Just one leading "@" is dropped; a second one stays in the alias.
test.each([
  [' @ Alice7 ', 'alice7'],
  ['@@alice', '@alice'],
])('"%s" means "%s"', (text, alias) => {
  expect(normalizeAlias(text)).toBe(alias);
});

// "al-ce" breaks two rules, but length is checked before characters.
test.each([
  ['al-ce', 'Aliases under 6 characters are reserved.'],
  ['a'.repeat(26), 'Aliases can be at most 25 characters.'],
  ['alice-7', 'Use lowercase a-z and 0-9 only.'],
  ['alice7', null],
  ['a'.repeat(25), null],
])('registering "%s"', (alias, message) => {
  expect(validateAliasForRegistration(alias)).toEqual({ message, valid: message === null });
});

test.each([
  [0n, '0'],
  [10_000_000_000n, '0.01'],
  [1_500_000_000_000n, '1.5'],
  [1_234_000_000_000_001n, '1234.000000000001'],
])('%s atomic ZANO read as %s', (atomic, text) => {
  expect(atomicToZanoString(atomic)).toBe(text);
});
