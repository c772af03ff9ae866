/*
 * Checks the font size and line length that `fitFullAddress` picks, first by worked examples and
 * then by rules that hold over a grid of lengths and widths.
 */
import { expect, test } from 'vitest';
import { fitFullAddress } from './fit_full_address';

/** Characters are 0.6 of their size wide, and 0.2 apart. */
const text = (length: number, growTo?: number) => ({
  length,
  lineWidth: length * (14 * 0.6 + 0.2),
  letterSpacing: 0.2,
  fontSize: 14,
  smallestSize: 11,
  growTo,
});

// At size 14 a character takes 8.6. For 95 of them in 320, 37 fit on a line, which makes 3 lines,
// evened out to 32, 32 and 31. When growing in 330, 38 are taken instead: the last line then has
// 19, exactly the half that is still allowed.
test.each([
  ['as it is', text(20), 200, 14, 20],
  ['smaller on one line', text(42), 320, 12.33, 42],
  ['no smaller than can be read, in equal lines', text(95), 320, 14, 32],
  ['with a last line that is not too short', text(66), 280, 14, 22],
  ['one character on each line where there is no room', text(12), 4, 14, 1],
  ['larger up to the width', text(36, 20), 320, 14.39, 36],
  ['no larger than asked for', text(6, 15), 320, 15, 6],
  ['fewer lines that fill the width', text(95, 15), 330, 14.05, 38],
])('%s', (_, address, width, fontSize, perLine) => {
  const fit = fitFullAddress(address, width);
  expect({ ...fit, fontSize: Math.round(fit.fontSize * 100) / 100 }).toEqual({ fontSize, perLine });
});

test('whatever the length and the width, every line has room and the last one is not too short', () => {
  for (let length = 1; length <= 150; length += 1) {
    for (const width of [5, 60, 133, 280, 372]) {
      for (const growTo of [undefined, 15, 40]) {
        const { fontSize, perLine } = fitFullAddress(text(length, growTo), width);
        const last = length - perLine * (Math.ceil(length / perLine) - 1);
        expect(last).toBeGreaterThanOrEqual(perLine / 2);
        // A single character may be wider than the room, so that case is exempt; 1e-9 absorbs
        // floating-point rounding.
        expect(perLine === 1 || perLine * (fontSize * 0.6 + 0.2) <= width - 1 + 1e-9).toBe(true);
      }
    }
  }
});
