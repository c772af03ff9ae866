/*
 * Checks the heights around each limit. Eight tiles make four rows with three gaps of 12: 388
 * gives (388 - 36) / 4 = 88, while 387 falls just short and is cut to 72.
 */
import { expect, test } from 'vitest';
import { rowHeightFor } from './row_height_for';

test.each([
  { tiles: 8, room: 500, height: 112 },
  { tiles: 8, room: 388, height: 88 },
  { tiles: 8, room: 387, height: 72 },
  { tiles: 8, room: 284, height: 62 },
  { tiles: 8, room: 200, height: 48 },
  { tiles: 7, room: 388, height: 88 },
  { tiles: 0, room: 500, height: 112 },
  { tiles: 8, room: Number.POSITIVE_INFINITY, height: 112 },
  { tiles: 8, room: Number.NaN, height: 112 },
])('$tiles tiles in $room have rows of $height', ({ tiles, room, height }) => {
  expect(rowHeightFor(tiles, room)).toBe(height);
});
