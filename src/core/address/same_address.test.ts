/*
 * Checks sameAddress with the rules that addressRules loads for each coin. The pairs cover one
 * account spelled in different letter case, two accounts that differ, and test network texts,
 * which match only as identical strings.
 */
import { expect, test } from 'vitest';
import type { CoinName } from '../coins/coin_type';
import { addressRules } from './address_rules';
import { sameAddress } from './same_address';

const segwit = 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu';
const ethereum = '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed';

test.each<readonly [CoinName, string, string, boolean]>([
  ['bitcoin', segwit.toUpperCase(), segwit, true],
  ['bitcoin', segwit, 'bc1qnjg0jd8228aq7egyzacy8cys3knf9xvrerkf9g', false],
  ['bitcoin', 'bcrt1qmine', 'bcrt1qmine', true],
  ['bitcoin', 'bcrt1qmine', 'bcrt1qyours', false],
  ['ethereum', ethereum, ethereum.toLowerCase(), true],
])('%s: %s and %s', async (coin, one, other, isSame) => {
  expect(sameAddress(await addressRules[coin](), one, other)).toBe(isSame);
});
