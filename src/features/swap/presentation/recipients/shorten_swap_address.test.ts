/*
 * Pins the limit: 20 characters stay whole and 21 are cut, counted without the chain's prefix,
 * which a short address keeps.
 */
import { expect, test } from 'vitest';
import { shortenSwapAddress } from './shorten_swap_address';

test.each([
  ['12345678901234567890', '12345678901234567890'],
  ['123456789012345678901', '12345678…678901'],
  ['bitcoincash:qr6m7j9njldwwzlg9v7v53unlr4jkmx6eylep8ekg2', 'qr6m7j9n…p8ekg2'],
  ['bitcoincash:short', 'bitcoincash:short'],
])('%s is shown as %s', (address, shown) => {
  expect(shortenSwapAddress(address)).toBe(shown);
});
