import { sl } from '#/toolkit/locator';
import type { CoinType } from '../../coins/coin_type';
import { buildNodeFailover, buildNodeHealthCheck } from '../../nodes/node_failover';
import { nodeSelectionServiceToken } from '../../nodes/node_selection_service';

/** How a wallet of this coin gets to a node and on to the next one. */
export function nodeServices(coin: CoinType) {
  const nodes = sl.get(nodeSelectionServiceToken);
  return {
    nodeUrl: nodes.activeNode(coin).url,
    nodeFailover: buildNodeFailover(nodes, coin),
    nodeHealthCheck: buildNodeHealthCheck(nodes, coin),
  };
}
