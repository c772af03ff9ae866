/*
 * Fills a cache to its 64 entries, then moves a clock set by hand up to their end.
 */
import { expect, test } from 'vitest';
import { TtlCache } from './ttl_cache';

test('entries end by time, and the one that was put first makes room', () => {
  let now = 0;
  const cache = new TtlCache<number>({ elapsed: () => now }, 100);
  for (let index = 0; index < 64; index += 1) {
    cache.put(`${index}`, index);
  }
  // Putting a key again makes it the newest, so the next new key pushes out '1' instead.
  cache.put('0', 0);
  cache.put('one more', 64);
  expect(['0', '1', '2'].map((key) => cache.get(key))).toEqual([0, null, 2]);
  now = 99;
  expect(cache.get('2')).toBe(2);
  now = 100;
  expect(cache.get('2')).toBeNull();
});
