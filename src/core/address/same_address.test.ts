import { expect, test } from 'vitest';
import { CoinType } from '../coins/coin_type';
import { sameAddress } from './same_address';

test.each([
  [CoinType.ethereum, '0xAbC1', '0xabc1', true],
  [CoinType.bitcoinCash, 'qpm2', ' BITCOINCASH:QPM2 ', true],
  [CoinType.bitcoinCash, 'qpm2', 'qpm3', false],
  [CoinType.solana, 'AbC1', 'abc1', false],
  [CoinType.tron, 'TAb', 'Tab', false],
])('%s: %s and %s', (coin, one, other, isSame) => {
  expect(sameAddress(coin, one, other)).toBe(isSame);
});
