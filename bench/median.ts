/**
 * Picks the middle figure of a sorted copy, the upper one of two for an even count, and gives NaN
 * for an empty list.
 */
export function median(figures: readonly number[]): number {
  return figures.toSorted((a, b) => a - b)[Math.floor(figures.length / 2)] ?? Number.NaN;
}
