import { expect, test } from 'vitest';
import { moveItem, offsetAt, placeOf } from './reorder';

/** The second one is tall. */
const boxes = [
  { top: 0, height: 80 },
  { top: 80, height: 200 },
  { top: 280, height: 80 },
  { top: 360, height: 80 },
];

test.each([
  { from: 0, offset: 99, to: 0 },
  { from: 0, offset: 101, to: 1 },
  { from: 0, offset: 500, to: 3 },
  { from: 3, offset: -79, to: 2 },
  { from: 3, offset: -179, to: 2 },
  { from: 3, offset: -181, to: 1 },
  { from: 2, offset: -900, to: 0 },
])('item $from, moved by $offset, goes to place $to', ({ from, offset, to }) => {
  expect(placeOf(boxes, from, offset)).toBe(to);
});

test('an item comes to rest where the others leave room, and the list follows', () => {
  expect([offsetAt(boxes, 0, 2), offsetAt(boxes, 3, 1), offsetAt(boxes, 1, 1)]).toEqual([280, -280, 0]);
  expect(moveItem(['a', 'b', 'c', 'd'], 0, 2)).toEqual(['b', 'c', 'a', 'd']);
  expect(moveItem(['a', 'b', 'c', 'd'], 3, 0)).toEqual(['d', 'a', 'b', 'c']);
});
