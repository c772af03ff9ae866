import { engineNodeAddress } from '#/core/nodes/engine_node_address';

/** What keeps a practice engine from its nodes. */
export interface NodeReach {
  /** The device has no network. */
  readonly isOffline?: boolean;
  /** Addresses of nodes that don't answer, or all of them. */
  readonly lostNodes?: readonly string[] | 'all';
}

export function isNodeLost({ isOffline = false, lostNodes = [] }: NodeReach, node: string): boolean {
  return isOffline || lostNodes === 'all' || isNodeAmong(lostNodes, node);
}

export function isNodeAmong(nodes: readonly string[], node: string): boolean {
  return nodes.map(engineNodeAddress).includes(engineNodeAddress(node));
}
