/*
 * Checks which spellings of one address count as payable.
 */
import { expect, test } from 'vitest';
import { isValidEvmAddress } from './is_valid_evm_address';

const address = '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed';

// Digits in a single case carry no checksum and pass; one changed letter in mixed case fails.
test.each([
  [address, true],
  [` ${address}\n`, true],
  [address.toLowerCase(), true],
  [`0x${address.slice(2).toUpperCase()}`, true],
  [address.replace('A', 'a'), false],
  [address.slice(0, -1), false],
  [address.slice(2), false],
  [`0X${address.slice(2)}`, false],
])('%j can be paid: %j', (text, expected) => {
  expect(isValidEvmAddress(text)).toBe(expected);
});
