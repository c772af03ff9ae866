/*
 * Checks that a prefix needs a colon with nothing but letters before it.
 */
import { expect, test } from 'vitest';
import { addressBodyStart } from './address_body_start';

test.each([
  ['bitcoincash:qq07', 12],
  ['Zx12', 0],
  ['a1:b', 0],
])('the body of "%s" begins at %i', (address, start) => {
  expect(addressBodyStart(address)).toBe(start);
});
