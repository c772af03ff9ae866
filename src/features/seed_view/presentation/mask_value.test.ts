/*
 * Checks maskKey on both sides of its limit: 17 characters keep their ends, 16 become bullets
 * throughout.
 */
import { expect, test } from 'vitest';
import { maskKey } from './mask_value';

test.each([
  ['0a1b2c'.padEnd(58, 'x').concat('d3e4f5'), '0a1b2c••••••••d3e4f5'],
  ['12345678901234567', '123456••••••••234567'],
  ['1234567890123456', '•'.repeat(16)],
])('%s is masked as %s', (value, masked) => {
  expect(maskKey(value)).toBe(masked);
});
