/*
 * Pins the wording of waiting times at the edges where minutes become hours and hours become days,
 * and the dollar text with and without a price.
 */
import { expect, test } from 'vitest';
import { stakingApproxUsd, stakingEta } from './staking_texts';

const second = 1_000;
const minute = 60 * second;
const hour = 60 * minute;

test.each([
  [-hour, null],
  [59 * second, null],
  [60 * second, 'about 1 minute'],
  [59 * minute + 59 * second, 'about 59 minutes'],
  [89 * minute, 'about 1 hour'],
  [90 * minute, 'about 2 hours'],
  [47 * hour, 'about 47 hours'],
  [48 * hour, 'about 2 days'],
  [60 * hour, 'about 3 days'],
])('%d ms from now is %s', (wait, text) => {
  // Both moments hang on one fixed instant, so the running clock can't push a case over an edge.
  const now = new Date(1_800_000_000_000);
  expect(stakingEta(new Date(now.getTime() + wait), now)).toBe(text);
});

test('without a price there are no dollars', () => {
  expect([stakingApproxUsd(2_000_000_000n, 31.5), stakingApproxUsd(1n, null)]).toEqual(['≈ $63.00', null]);
});
