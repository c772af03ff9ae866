/*
 * Feeds places with their times to `FingerSpeed` and checks the speed at the moment of letting go.
 */
import { expect, test } from 'vitest';
import { FingerSpeed } from './finger_speed';

// Places are 20 ms apart. After the turn it is (20 - 0) / 60; at 140 the last move is 80 ms old
// and just forgotten.
test.each([
  ['a steady finger', [0, 20, 40, 60], 50, 1],
  ['one that turned round', [0, 60, 40, 20], 50, 1 / 3],
  ['one that has rested since', [0, 20, 40, 60], 140, 0],
  ['a single touch', [30], 5, 0],
  ['none at all', [], 5, 0],
])('%s', (_, places, letGoAt, speed) => {
  const finger = new FingerSpeed();
  for (const [index, place] of places.entries()) {
    finger.add(place, index * 20);
  }
  expect(finger.at(letGoAt)).toBeCloseTo(speed);
});

test('only the last moments count', () => {
  const finger = new FingerSpeed();
  for (const [place, time] of [
    [0, 0],
    [10, 100],
    [90, 140],
  ] as const) {
    finger.add(place, time);
  }
  // The move at 0 is too old, which leaves (90 - 10) / (140 - 100) = 2.
  expect(finger.at(145)).toBe(2);
});
