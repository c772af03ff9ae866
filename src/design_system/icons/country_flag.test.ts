/*
 * Checks the list of flags against the preset nodes and the files on disk.
 */
import { existsSync } from 'node:fs';
import { expect, test } from 'vitest';
import { presetNodes } from '#/config/preset_nodes';
import { countryFlag } from './country_flag';

test('the app ships the flag of every country that it has a node in', () => {
  // A node without a country adds nothing to the list.
  const countries = Object.values(presetNodes)
    .flat()
    .flatMap(({ countryCode }) => countryCode ?? []);
  // Keeps the next check from passing on an empty list.
  expect(countries).toContain('KR');
  // A country without a flag gives a path ending in "null", which doesn't exist either.
  expect(countries.filter((country) => !existsSync(`assets${countryFlag(country)}`))).toEqual([]);
});

test('a code is known in either case, and nothing else is', () => {
  expect(countryFlag('kr')).toBe(countryFlag('KR'));
  expect(countryFlag('XX')).toBeNull();
});
