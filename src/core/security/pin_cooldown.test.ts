/*
 * Checks the countdown against a clock that the tests move by hand, so no real time passes.
 */
import { afterEach, expect, test } from 'vitest';
import { AuthFailure, NetworkFailure } from '../error/failures';
import { PinCooldown } from './pin_cooldown';

const { now } = PinCooldown;
// `now` is static and shared by all cooldowns, so the real clock is put back after each test.
afterEach(() => {
  PinCooldown.now = now;
});

test('counts whole seconds down to the moment when it is over', () => {
  let time = 5_000;
  PinCooldown.now = () => time;
  const cooldown = PinCooldown.forWait(2_000);
  // The steps add up to 5000, 5800, 6999 and 7000 against a deadline of 7000. With 1 ms left it
  // still shows a full second and is active.
  const left = [0, 800, 1_199, 1].map((passed) => {
    time += passed;
    return [cooldown?.secondsLeft, cooldown?.isActive];
  });
  expect(left).toEqual([
    [2, true],
    [2, true],
    [1, true],
    [0, false],
  ]);
});

test('only a refusal with a wait has one', () => {
  PinCooldown.now = () => 5_000;
  expect(PinCooldown.after(new AuthFailure('Incorrect PIN.', 2_000))?.deadline).toBe(7_000);
  expect(PinCooldown.after(new AuthFailure('Incorrect PIN.'))).toBeNull();
  expect(PinCooldown.after(new NetworkFailure('no route'))).toBeNull();
});
