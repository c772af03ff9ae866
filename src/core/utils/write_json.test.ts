/*
 * Checks `writeJson` on what `parseJson` read and on undefined values.
 */
import { expect, test } from 'vitest';
import { parseJson } from './parse_json';
import { writeJson } from './write_json';

test('what was read is written back digit by digit', () => {
  // Both long integers lie beyond 2^53 in size, so as plain numbers they would come back with
  // other digits.
  const text = String.raw`{"fee":10000000000,"all":[18446744073709551615,-9007199254740993,{}],"\"a\"":"é\n","no":null,"yes":true}`;
  expect(writeJson(parseJson(text))).toBe(text);
});

test('what JSON has no word for is left out, or null in a list', () => {
  expect(writeJson({ comment: undefined, list: [undefined, 1] })).toBe('{"list":[null,1]}');
});
