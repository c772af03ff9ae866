/*
 * Checks the exchange between atomic units and dollar text in both directions, above all where
 * rounding could matter.
 */
import { expect, test } from 'vitest';
import { atomicToUsd, usdToAtomic } from './usd_exchange';

const btc = { decimals: 8 };

// The underscore marks where the 8 decimals begin: 10_99900000n is 10.999 coins, at one dollar
// "10.99" down and "11.00" to the nearest.
test.each([
  [10_00000000n, 1.234, 'down', '12.34'],
  [10_99900000n, 1, 'down', '10.99'],
  [10_99900000n, 1, 'nearest', '11.00'],
  [1n, 64_123.45, 'nearest', '0.00'],
  [100_00000000n, 4.2e-7, 'nearest', '0.00'],
  [3n * 10n ** 20n, 1.5e21, 'down', '4500000000000000000000000000000000.00'],
] as const)('%s atomic units at %s dollars are (%s) $%s', (amount, price, rounding, usd) => {
  expect(atomicToUsd(amount, price, btc, rounding)).toBe(usd);
});

test('all that there is never becomes more than that on its way through dollars', () => {
  // Grows about 3.4 times a step, which gives amounts of many sizes with uneven digits.
  for (let amount = 1_000n; amount < 10n ** 16n; amount = (amount * 17n) / 5n + 7n) {
    for (const price of [0.07, 0.1, 1.1, 3, 64_123.45]) {
      const back = usdToAtomic(atomicToUsd(amount, price, btc, 'down'), price, btc);
      expect(back).toBeLessThanOrEqual(amount);
      // The price itself, as text, must buy exactly one coin.
      expect(usdToAtomic(`${price}`, price, btc)).toBe(1_00000000n);
    }
  }
});

test('tiny prices and many decimals lose nothing', () => {
  // A dollar buys 10^7 coins here, each of 10^18 units.
  expect(usdToAtomic('1', 1e-7, { decimals: 18 })).toBe(10n ** 25n);
  expect(usdToAtomic('0.1', 0.3, { decimals: 18 })).toBe(333_333_333_333_333_333n);
  // 617.25 loses its fraction, as the unit has no decimals.
  expect(usdToAtomic('1,234.5', 2, { decimals: 0 })).toBe(617n);
});
