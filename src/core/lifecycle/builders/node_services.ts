import type { CoinType } from '#/core/coins/coin_type';
import { buildNodeFailover, buildNodeHealthCheck } from '#/core/nodes/node_failover';
import { nodeSelectionServiceToken } from '#/core/nodes/node_selection_service';
import { sl } from '#/toolkit/locator';

/** How a wallet of this coin gets to a node and on to the next one. */
export function nodeServices(coin: CoinType) {
  const nodes = sl.get(nodeSelectionServiceToken);
  return {
    nodeUrl: nodes.activeNode(coin).url,
    nodeFailover: buildNodeFailover(nodes, coin),
    nodeHealthCheck: buildNodeHealthCheck(nodes, coin),
  };
}
