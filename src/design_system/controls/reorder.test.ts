/*
 * Checks the arithmetic of reordering on plain boxes, without a DOM. In one column, the place an
 * item takes, the way it travels and the new order of the list are tested apart. In two columns
 * they are tested together: where the cells come to rest has to agree with the order that moveItem
 * makes.
 */
import { expect, test } from 'vitest';
import { moveItem, offsetAt, placeOf } from './reorder';
import { twoColumnLayout } from './two_column_layout';

/** The second one is tall. */
const boxes = [
  { top: 0, height: 80 },
  { top: 80, height: 200 },
  { top: 280, height: 80 },
  { top: 360, height: 80 },
];

// The first item ends at 80 and the middle of the second is at 180: moved by 99 it reaches 179 and
// stays, by 101 it passes. Upwards the top edge counts: 360 - 181 = 179 lies above 180.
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
  // From 0 to 2 the item passes heights of 200 and 80, hence 280; from 3 to 1 it passes the same
  // two upwards.
  expect([offsetAt(boxes, 0, 2), offsetAt(boxes, 3, 1), offsetAt(boxes, 1, 1)]).toEqual([280, -280, 0]);
  expect(moveItem(['a', 'b', 'c', 'd'], 0, 2)).toEqual(['b', 'c', 'a', 'd']);
  expect(moveItem(['a', 'b', 'c', 'd'], 3, 0)).toEqual(['d', 'a', 'b', 'c']);
});

test.each([
  { from: 0, x: 60, y: 0, to: 1 },
  { from: 0, x: 40, y: 70, to: 2 },
  { from: 4, x: 90, y: -160, to: 1 },
  { from: 1, x: 500, y: 500, to: 4 },
])('in two columns item $from, moved by $x and $y, goes to place $to', ({ from, x, y, to }) => {
  // Two cells to a row, so place 3 is at left 100 and top 80, and place 4 stands alone in the
  // third row.
  const cells = [0, 1, 2, 3, 4].map((place) => ({
    left: (place % 2) * 100,
    top: Math.floor(place / 2) * 80,
    width: 100,
    height: 80,
  }));
  expect(twoColumnLayout.placeOf(cells, from, { x, y })).toBe(to);
  // Each of the others goes to the cell that is left for it, and no two to the same.
  const rests = cells.map(({ left, top }, index) => {
    const rest = twoColumnLayout.restOf(cells, index, { from, to });
    // An item that rests on no cell gives -1, which no order contains.
    return cells.findIndex((cell) => cell.left === left + rest.x && cell.top === top + rest.y);
  });
  // Turns the new order into the place of each item: from 0 to 1 the order is 1, 0, 2, 3, 4, so
  // item 0 rests in cell 1 and item 1 in cell 0.
  expect(rests).toEqual(moveItem([0, 1, 2, 3, 4], from, to).map((_, index, order) => order.indexOf(index)));
});
