/*
 * Pins down how amounts become text: where digits are cut, when the sign for "about" appears, and
 * how decimals and minus signs come out.
 */
import { expect, test } from 'vitest';
import { formatEthAmount, formatWei } from './format_eth_amount';

// Being approximate alone adds no sign: 1.5 loses no digits and stays bare.
test.each([
  [1n, true, '≈ 0 ETH'],
  [1n, false, '0.000000000000000001 ETH'],
  [15n * 10n ** 17n, true, '1.5 ETH'],
  [1_234_567n * 10n ** 9n, true, '≈ 0.001234 ETH'],
  [12_000_000_100n * 10n ** 9n, true, '≈ 12 ETH'],
])('%s wei, approximate: %s, is %s', (wei, approximate, text) => {
  expect(formatWei(wei, { approximate })).toBe(text);
});

test.each([
  [1_234_567_890n, 6, '1234.56789 USDC'],
  [-1_500n, 3, '-1.5 USDC'],
  [2_000n, 0, '2000 USDC'],
])('%s with %s decimals is %s', (amount, decimals, text) => {
  expect(formatEthAmount(amount, decimals, { symbol: 'USDC' })).toBe(text);
});
