/*
 * Checks which grants are listed for a wallet, and in what order.
 */
import { expect, test } from 'vitest';
import { siteGrantsOf } from './site_grants_of';

test('sites are told apart by their port, and only those of the wallet are shown', () => {
  const wallets = (address: string) => new Map([[address, []]]);
  // The port comes first here, so the expected order can only come from sorting; `0xAB` must still
  // match `0xab`.
  const grants = new Map([
    ['https://shop.test:8443', wallets('0xAB')],
    ['https://shop.test', wallets('0xab')],
    ['https://bank.test', wallets('0xcd')],
  ]);
  expect(siteGrantsOf(grants, '0xab').map(({ host }) => host)).toEqual(['shop.test', 'shop.test:8443']);
  expect(siteGrantsOf(grants, null)).toEqual([]);
});
