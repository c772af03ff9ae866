/*
 * Checks the preset lists against the address parser, the moved and retired hosts, and the
 * settings that can replace or extend them.
 */
import { afterEach, expect, test } from 'vitest';
import { Env } from '#/config/env';
import { movedZanoHosts, retiredNodeHosts } from '#/config/preset_nodes';
import { CoinType } from '../coins/coin_type';
import { DaemonNode } from './daemon_node';
import { defaultNodeForCoin, isRetiredNodeAddress, movedPresetFor, nodesForCoin } from './node_presets';

// `Env` is shared by all tests here; loading an empty text keeps one test's key or lists from
// reaching the next.
afterEach(() => Env.load(async () => ''));

test('every preset has an address that a user could have typed, and none has retired', () => {
  const nodes = CoinType.values.flatMap(nodesForCoin);
  // Nodes are compared by address alone, so no two presets may share one, even across coins.
  expect(new Set(nodes.map(({ address }) => address)).size).toBe(nodes.length);
  for (const node of nodes) {
    expect(DaemonNode.custom(node.coin, node.url)?.url).toBe(node.url);
    expect(isRetiredNodeAddress(node.address)).toBe(false);
  }
});

test('the node that needs a key is there only with one, and never the default', async () => {
  // A function, because the list depends on the settings loaded at the time of the call.
  const labels = () => nodesForCoin(CoinType.solana).map(({ label }) => label);
  expect(labels()).toEqual(['PublicNode']);
  await Env.load(async () => 'HELIUS_API_KEY=secret');
  expect(labels()).toEqual(['PublicNode', 'Helius']);
});

test('nodes that have moved or retired are known at any port', () => {
  // The moved hosts have to match the Zano presets one to one and in the same order, or this
  // comparison fails.
  const moved = movedZanoHosts.map((host) => movedPresetFor(CoinType.zano, `${host}:11211`));
  expect(moved).toEqual(nodesForCoin(CoinType.zano));
  expect(movedPresetFor(CoinType.monero, `${movedZanoHosts[0]}:11211`)).toBeNull();
  expect(movedPresetFor(CoinType.zano, 'node.test:443')).toBeNull();
  expect(isRetiredNodeAddress(`${retiredNodeHosts[0]}:1`)).toBe(true);
});

test('a setting takes the place of a list, unless it names no node', async () => {
  // Has to be read before the setting is loaded, which replaces the whole list.
  const builtIn = defaultNodeForCoin(CoinType.bitcoin);
  await Env.load(async () => 'BTC_NODES=tcp://127.0.0.1:50001, ssl://node.test:50002\nETH_NODES=nonsense');
  expect(nodesForCoin(CoinType.bitcoin).map(({ url }) => url)).toEqual([
    'tcp://127.0.0.1:50001',
    'ssl://node.test:50002',
  ]);
  // The scheme differs from the configured one, yet the node counts as a preset because only host
  // and port are compared.
  expect(DaemonNode.custom(CoinType.bitcoin, 'http://node.test:50002')?.isPreset).toBe(true);
  expect(DaemonNode.custom(CoinType.bitcoin, builtIn.url)?.isPreset).toBe(false);
  // A setting without a single readable node is ignored, leaving the four built-in ones.
  expect(nodesForCoin(CoinType.ethereum)).toHaveLength(4);
});
