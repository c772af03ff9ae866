/*
 * Makes a connection to the coin's default node, 42 blocks behind in the state 'behind' and none
 * in the others.
 */
import type { CoinType } from '#/core/coins/coin_type';
import { defaultNodeForCoin } from '#/core/nodes/node_presets';
import { NodeConnection, type NodeConnectionState } from '#/core/session/node_connection';

export function sampleConnection(coin: CoinType, state: NodeConnectionState = 'answering'): NodeConnection {
  return new NodeConnection({
    node: defaultNodeForCoin(coin),
    state,
    blocksBehind: state === 'behind' ? 42 : 0,
    since: new Date(),
  });
}
