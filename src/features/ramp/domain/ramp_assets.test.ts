/*
 * Checks the whole list of tradable assets with code and decimals; the order counts, and a coin
 * without assets adds nothing to it.
 */
import { expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { RampAssets } from './ramp_assets';

test('what wallets can trade, in the order in which it is offered', () => {
  const offered = CoinType.values.flatMap((coin) =>
    RampAssets.assetsFor(coin).map(({ decimals, id }) => [id, RampAssets.codeFor(coin, id), decimals]),
  );
  expect(offered).toEqual([
    ['bitcoin:native', 'btc', 8],
    ['ethereum:native', 'eth', 18],
    ['ethereum:0xdac17f958d2ee523a2206206994597c13d831ec7', 'usdt', 6],
    ['ethereum:0xa0b86991c6218b36c1d19d4a2e9eb0ce3606eb48', 'usdc', 6],
    ['tron:native', 'trx', 6],
    ['tron:TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t', 'usdt_trx', 6],
    ['bitcoincash:native', 'bch', 8],
  ]);
  // An asset id has a code only under its own coin.
  expect(RampAssets.codeFor(CoinType.ethereum, 'tron:native')).toBeNull();
});
