import type { DaemonNode } from '#/core/nodes/daemon_node';
import type { NodeSelectionService } from '#/core/nodes/node_selection_service';
import { AppLogger } from '#/core/utils/logger';
import { NodeMessages } from '#/l10n/node_messages';

/**
 * Leads the coin's wallets from this node to the fastest other one that answers, or else to the next one. Gives what came
 * of it. `nodeInUse` tells which one the open wallet is at by then.
 */
export async function tryAnotherNode(
  nodes: NodeSelectionService,
  { address, coin, label }: DaemonNode,
  nodeInUse: () => DaemonNode,
): Promise<string> {
  try {
    const found =
      (await nodes.fastestReachableNode(coin, new Set([address]))) ?? (await nodes.healthyChosenNode(coin));
    const present = nodeInUse();
    if (present.address !== address) {
      // The wallet has left the node by itself, or the user has chosen one.
      return NodeMessages.nodeSwitched(present.label);
    }
    const next = found ?? nodes.nextNode(coin);
    if (next.address === address || (await nodes.selectNode(next)) === 'failed') {
      return NodeMessages.nodeSwitchFailed(label);
    }
    return NodeMessages.nodeSwitched(next.label);
  } catch (error) {
    AppLogger.w(`Home: no other node was found: ${error}`);
    return NodeMessages.nodeSwitchFailed(label);
  }
}
