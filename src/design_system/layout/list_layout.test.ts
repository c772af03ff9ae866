/*
 * Checks the arithmetic of the list layout with a thousand string keys and an estimate of 50
 * pixels, so untouched entries begin at multiples of 50.
 */
import { expect, test } from 'vitest';
import { ListLayout } from './list_layout';

const keys = Array.from({ length: 1000 }, (_, index) => `${index}`);

test('only what lies between two places is drawn, and the rest keeps its room', () => {
  const layout = new ListLayout(50);
  layout.place(keys);
  expect(layout.between(0, 99)).toEqual({ first: 0, end: 2, before: 0, after: 49_900 });
  // 25,010 falls in entry 500, which begins at 25,000, and 25,110 in entry 502, so the end is 503
  // and 50,000 - 25,150 remain.
  expect(layout.between(25_010, 25_110)).toEqual({ first: 500, end: 503, before: 25_000, after: 24_850 });
  expect(layout.between(-500, -100)).toEqual({ first: 0, end: 1, before: 0, after: 49_950 });
  expect(layout.between(90_000, 91_000)).toEqual({ first: 999, end: 1000, before: 49_950, after: 0 });
});

test('a measured height stays with its entry wherever that goes', () => {
  const layout = new ListLayout(50);
  layout.place(keys);
  layout.measure(0, [80, 20.5]);
  expect(layout.between(79, 101)).toEqual({ first: 0, end: 3, before: 0, after: 49_850 });
  layout.place(['new', ...keys]);
  // The tops are now 0, 50, 130 and 150.5: the 80 moved with key "0" to index 1.
  expect(layout.between(130, 130)).toEqual({ first: 2, end: 3, before: 130, after: 49_900 });
});

test('an empty list takes no room', () => {
  const layout = new ListLayout(50);
  layout.place([]);
  expect(layout.between(0, 800)).toEqual({ first: 0, end: 0, before: 0, after: 0 });
});
