/*
 * Compares the offered chains, in order, with ids derived from the networks' genesis values, and
 * collects methods whose prefix doesn't fit their chain.
 */
import { expect, test } from 'vitest';
import { TronProtocol } from '../money/coin_protocol';
import { WcSupport } from './wc_support';

test('web apps are offered main networks only, each with its own methods', () => {
  const offers = WcSupport.forBuild();
  const tronMainnet = `tron:0x${TronProtocol.mainnetGenesisId.slice(-8)}`;
  const solanaMainnet = `solana:${'5eykt4UsFv8P8NJdTREpY1vzqKqZKvdpKuc147dw2N9d'.slice(0, 32)}`;
  expect(offers.map(({ chainId }) => chainId)).toEqual(['eip155:1', solanaMainnet, tronMainnet]);
  const own = [/^(eth|personal|wallet)_/, /^solana_/, /^tron_/];
  // Patterns and offers are paired by position. A chain without a pattern has all its methods
  // reported as strays.
  const strays = offers.flatMap(({ methods }, index) =>
    [...methods].filter((name) => !own[index]?.test(name)),
  );
  expect(strays).toEqual([]);
});
