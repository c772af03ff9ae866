/*
 * Checks the paths in a box of 100 by 140, where the margin of 8 leaves heights from 8 to 132.
 */
import { expect, test } from 'vitest';
import { priceChartShape } from './price_chart_shape';

const flat = 'M0 70Q0 70 50 70L100 70';

test.each<[readonly number[], string]>([
  [[], flat],
  [[5], flat],
  [[1, 1, 1], flat],
  [[1, 2], 'M0 132Q0 132 50 70L100 8'],
  [[3, 2, 1], 'M0 8Q0 8 25 39Q50 70 75 101L100 132'],
])('%j keeps clear of the edges of its box', (series, line) => {
  expect(priceChartShape(series, 100, 140)).toMatchObject({ line, area: `${line}L100 140L0 140Z` });
});
