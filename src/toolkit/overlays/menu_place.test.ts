/*
 * Checks on which side of a control `placeMenu` puts the menu and how high it may be. The screen
 * begins at 100, 50, so results must be relative to it.
 */
import { expect, test } from 'vitest';
import { placeMenu } from './menu_place';

// In the second case 450 - 200 - 8 leaves 242 below and 150 - 50 - 8 only 92 above.
test.each([
  ['under the control', 800, 100, { top: 158, maxHeight: 320 }],
  ['also where it has to be lower, with less room above', 400, 100, { top: 158, maxHeight: 242 }],
  ['above it near the lower edge', 800, 700, { bottom: 108, maxHeight: 320 }],
])('%s', (_, height, y, place) => {
  const screen = { left: 100, top: 50, bottom: 50 + height, width: 400 };
  const control = { left: 120, top: 50 + y, bottom: 100 + y, width: 300 };
  expect(placeMenu(control, screen)).toEqual({ left: 20, width: 300, ...place });
});
