import { expect, test } from 'vitest';
import { CoinType } from './coin_type';

test('names and places, which stored records rely on', () => {
  expect(CoinType.values.map(({ name }) => name)).toEqual([
    'zano',
    'monero',
    'bitcoin',
    'ethereum',
    'zcash',
    'tron',
    'bitcoinCash',
    'solana',
  ]);
  expect(CoinType.values.map(({ index }) => index)).toEqual([0, 1, 2, 3, 4, 5, 6, 7]);
  for (const coin of CoinType.values) {
    expect(CoinType.byName(JSON.parse(JSON.stringify(coin)))).toBe(coin);
  }
});

test.each(['bitcoincash', 'ZANO', '', 'constructor'])('no coin is called "%s"', (name) => {
  expect(CoinType.byName(name)).toBeNull();
});

test('a coin in a log line', () => {
  expect(`${CoinType.zano}`).toBe('CoinType.zano');
});
