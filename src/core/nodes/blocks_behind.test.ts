/*
 * Checks the lag that `blocksBehind` reports for one node among others, built as probe results
 * from plain heights.
 */
import { expect, test } from 'vitest';
import { CoinType } from '../coins/coin_type';
import { blocksBehind } from './blocks_behind';
import { DaemonNode } from './daemon_node';
import { NodeProbeResult } from './node_probe_result';

function lag(coin: CoinType, height: number | null, others: readonly number[]): number {
  // The index gives each node its own address. `blocksBehind` drops the node itself by address, so
  // equal ones would leave nothing to compare with.
  const [own, ...rest] = [height, ...others].map((height, index) => {
    const node = DaemonNode.custom(coin, `node-${index}.test:443`) as DaemonNode;
    return new NodeProbeResult({ node, latency: 1, height, wrongChain: false });
  });
  return own ? blocksBehind(own, [own, ...rest]) : Number.NaN;
}

// With 9,000,000, 1,001 and 999 the second highest counts: 1,001 − 1,000 = 1, which is within the
// tolerance of 10.
test.each([
  ['alone', 958, [], 0],
  ['as far behind as nodes may be', 990, [1_000], 0],
  ['further behind', 958, [1_000], 42],
  ['ahead', 1_000, [958, 957], 0],
  ['behind a node that claims blocks nobody else knows', 1_000, [9_000_000, 1_001, 999], 0],
  ['without a height', null, [1_000], 0],
])('a node %s: %s among %j lacks %i', (_case, height, others, blocks) => {
  expect(lag(CoinType.ethereum, height, others)).toBe(blocks);
});

test('on Solana it is counted in slots', () => {
  expect(lag(CoinType.solana, 958, [1_000])).toBe(420);
});
