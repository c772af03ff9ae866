/*
 * Checks that canonical text is stable: each shared case is parsed and written, then its result is
 * parsed and written again without a change. Values built in code have to reach the same form, and
 * those that JSON can't say must throw.
 */
import { expect, test } from 'vitest';
import { CoinType } from '../../../coins/coin_type';
import cases from '../testing/canonical_json.json';
import { canonicalJson } from './canonical_json';
import { jsonDouble } from './json_numbers';
import { parseBackupJson } from './parse_backup_json';

test.each(cases)('$what', ({ canonical, json }) => {
  const text = canonicalJson(parseBackupJson(json));
  expect(text).toBe(canonical);
  expect(canonicalJson(parseBackupJson(text))).toBe(canonical);
});

test('a value has one text, wherever it comes from', () => {
  const value = { price: jsonDouble(20), count: 20, share: jsonDouble(0.5), large: 2 ** 60, none: undefined };
  // `large` ends in `.0` because 2 ** 60 is beyond the safe integers and so counts as a double;
  // `none` is undefined and leaves no member.
  const text = '{"count":20,"large":1152921504606847000.0,"price":20.0,"share":0.5}';
  expect(canonicalJson(value)).toBe(text);
  expect(canonicalJson(new Map(Object.entries(value)))).toBe(text);
  expect(canonicalJson(parseBackupJson(text))).toBe(text);
});

test.each([
  ['non-finite double', { a: [Number.NaN] }],
  ['map keys must be strings', new Map([[1, 2]])],
  ['unsupported type undefined', { a: [undefined] }],
  ['unsupported type CoinType', { coin: CoinType.zano }],
  ['unsupported type Uint8Array', { bytes: new Uint8Array(2) }],
])('%s is refused', (message, value) => {
  expect(() => canonicalJson(value)).toThrow(message);
});
