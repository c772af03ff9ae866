import type { CoinType } from '#/core/coins/coin_type';
import type { NodeSelectionService } from '#/core/nodes/node_selection_service';
import { AppLogger } from '#/core/utils/logger';
import { NodeMessages } from '#/l10n/node_messages';

/** Leads the coin's wallets to the fastest other node that answers, or else to the next one. Gives what came of it. */
export async function tryAnotherNode(nodes: NodeSelectionService, coin: CoinType): Promise<string> {
  const current = nodes.activeNode(coin);
  try {
    const fastest = await nodes.fastestReachableNode(coin, new Set([current.address]));
    const active = nodes.activeNode(coin);
    if (active.address !== current.address) {
      // The wallet has left the node by itself, or the user has chosen one.
      return NodeMessages.nodeSwitched(active.label);
    }
    const next = fastest ?? nodes.nextNode(coin);
    const outcome = await nodes.selectNode(next);
    return outcome === 'failed'
      ? NodeMessages.nodeSwitchFailed(current.label)
      : NodeMessages.nodeSwitched(next.label);
  } catch (error) {
    AppLogger.w(`Home: no other node was found: ${error}`);
    return NodeMessages.nodeSwitchFailed(current.label);
  }
}
