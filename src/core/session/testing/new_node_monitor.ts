import { DaemonNode } from '../../nodes/daemon_node';
import { defaultNodeForCoin, nodesForCoin } from '../../nodes/node_presets';
import { type MonitoredNodes, NodeMonitor } from '../node_monitor';
import type { WalletSessionManager } from '../wallet_session_manager';

/** A monitor of wallets whose nodes keep up with the chain, but for what the test says otherwise. */
export function newNodeMonitor(
  session: WalletSessionManager,
  nodes: Partial<MonitoredNodes> = {},
): NodeMonitor {
  return new NodeMonitor(session, {
    activeNode: defaultNodeForCoin,
    nodeAt: (coin, address) =>
      nodesForCoin(coin).find((node) => node.address === address) ??
      DaemonNode.custom(coin, address) ??
      defaultNodeForCoin(coin),
    pickAgain: async () => {},
    blocksBehind: async () => 0,
    ...nodes,
  });
}
