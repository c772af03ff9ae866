/*
 * Checks that white text has a contrast of at least 4.5 on both ends of the button gradient, for
 * each coin and for the app's own accent, which `null` selects.
 */
import { expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { accentForCoin } from './coin_accent_theme';

/** Of white text on "#rrggbb", as the guidelines for readable pages measure it. */
function contrastOn(color: string): number {
  const [red = 0, green = 0, blue = 0] = [1, 3, 5].map((at) => {
    const channel = Number.parseInt(color.slice(at, at + 2), 16) / 255;
    return channel <= 0.04045 ? channel / 12.92 : ((channel + 0.055) / 1.055) ** 2.4;
  });
  // White has a luminance of 1, hence 1.05 on top: black gives 1.05 / 0.05 = 21, white gives 1.
  return 1.05 / (0.2126 * red + 0.7152 * green + 0.0722 * blue + 0.05);
}

test.each([null, ...CoinType.values])('white text can be read on the buttons of %s', (coin) => {
  const { fillBottom, fillTop } = accentForCoin(coin);
  expect(Math.min(contrastOn(fillTop), contrastOn(fillBottom))).toBeGreaterThanOrEqual(4.5);
});
