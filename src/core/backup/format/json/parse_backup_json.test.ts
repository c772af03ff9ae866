/*
 * Holds the reader against `JSON.parse`: it must agree on valid texts and refuse broken ones, with
 * a message that never quotes the text.
 */
import { expect, test } from 'vitest';
import { parseBackupJson } from './parse_backup_json';

test.each([
  '{"a":[1,-2.5,"é\\u00e9\\n",true,false,null,{}]}',
  ' \r\n\t{ "a" : [ ] , "b" : { "c" : [ 1 , 2 ] } } ',
  '"\\ud83d\\ude00 \\" \\\\"',
  '{"a":1,"a":2}',
])('reads %s', (text) => {
  expect(parseBackupJson(text)).toEqual(JSON.parse(text));
});

test.each([
  '',
  '{"a":1',
  '{"a":1}}',
  '{"a":1,}',
  '{"a" 1}',
  '{a:1}',
  '[1,]',
  '[1 2]',
  '01',
  '1.',
  '.5',
  '+1',
  'NaN',
  'tru',
  '"a',
  '"\\x"',
  '"\\u12"',
  '"a\nb"',
  '"a\\\nb"',
  "'a'",
  '\u00a01',
  '['.repeat(100_000),
])('%j is no JSON', (text) => {
  expect(() => JSON.parse(text)).toThrow();
  expect(() => parseBackupJson(text)).toThrow(/^not JSON$/);
});

// `JSON.parse` makes Infinity of 1e999 without an error, so this text can't stand in the table
// above, where both readers must throw.
test('a number that nobody can write back is refused', () => {
  expect(() => parseBackupJson('[1e999]')).toThrow(/^not JSON$/);
});

test('what was read is not kept in the memory of the last match', () => {
  parseBackupJson('{"seed":"legal winner thank year"}');
  expect(Reflect.get(RegExp, 'input')).toBe('');
});
