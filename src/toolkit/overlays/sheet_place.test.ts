/*
 * Checks where a released sheet comes to rest, from its places, the place it is let go at and the
 * velocity; null stands for closing.
 */
import { expect, test } from 'vitest';
import { placeAfterRelease, placesOf } from './sheet_place';

/**
 * Both places are 0 here, so without a flick the limit for closing is 0.5.
 */
const whole = placesOf(undefined);
/** Opens at 60 % of the screen and can be dragged between 40 % and 100 %. */
const sized = placesOf({ initial: 0.6, min: 0.4, max: 1 });

test.each([
  ['a short pull returns', whole, 0.3, 0, 0],
  ['a long pull closes', whole, 0.6, 0, null],
  ['a quick flick down closes', whole, 0.1, 1, null],
  ['a flick up opens fully', sized, 0.5, -1, 0],
  ['it stays where it is let go', sized, 0.2, 0, 0.2],
  ['a flick down from above goes to where it opened', sized, 0.1, 1, 0.4],
  ['and from there closes', sized, 0.45, 1, null],
  ['a little below the lowest place it returns to that', sized, 0.7, 0, 0.6],
  ['far below it closes', sized, 0.9, 0, null],
] as const)('%s', (_, places, place, velocity, target) => {
  const next = placeAfterRelease(places, place, velocity);
  // Null is kept apart because Math.round would turn it into 0, fully open. The rest is rounded
  // since the places come from divided fractions.
  expect(next === null ? next : Math.round(next * 100) / 100).toBe(target);
});
