/*
 * Runs a timer on a clock set by hand to show where fractions of a millisecond go.
 */
import { expect, test } from 'vitest';
import { PhaseTimer } from './phase_timer';

test('laps are cut to whole milliseconds each, the total as a whole', () => {
  let now = 100.5;
  const timer = new PhaseTimer(() => now);
  expect(timer.summary()).toBe('total=0ms');
  for (const name of ['keychain', 'path', 'autoPick']) {
    now += 0.999;
    expect(timer.lap(name)).toBe(0);
  }
  now += 420.2;
  expect(timer.lap('open')).toBe(420);
  // Three laps of 0.999 ms count 0 each, but the total is 423.197 ms before it is cut.
  expect(timer.totalMs).toBe(423);
  expect(timer.summary()).toBe('total=423ms keychain=0ms path=0ms autoPick=0ms open=420ms');
});
