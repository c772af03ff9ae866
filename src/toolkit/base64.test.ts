/*
 * Holds the app's own base64 against the library's, for what both write and for what both refuse.
 */
import { base64, base64url } from '@scure/base';
import { expect, test } from 'vitest';
import { fromBase64, toBase64, toBase64Url } from './base64';

test('texts are those of the library, at every length', () => {
  // Lengths 0 to 69 meet each remainder by three, so texts with no, one and two padding signs.
  for (let length = 0; length < 70; length += 1) {
    const bytes = crypto.getRandomValues(new Uint8Array(length));
    expect(toBase64(bytes)).toBe(base64.encode(bytes));
    expect(toBase64Url(bytes)).toBe(base64url.encode(bytes));
    expect(fromBase64(toBase64(bytes))).toEqual(bytes);
  }
});

// 'AB==' decodes to one zero byte, which is written 'AA==', so the comparison in `fromBase64`
// refuses it.
test.each(['AA', 'AA=', 'AB==', ' AA==', 'AA==\n', 'A-_=', 'A', 'é==='])('%j is refused', (text) => {
  expect(() => fromBase64(text)).toThrow();
  expect(() => base64.decode(text)).toThrow();
});
