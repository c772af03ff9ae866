import { movedZanoHosts, presetNodes, retiredNodeHosts } from '#/config/preset_nodes';
import type { CoinType } from '../coins/coin_type';
import { DaemonNode } from './daemon_node';
import { presetsOf } from './presets_of';

/** The built-in nodes, the default one first. */
export function nodesForCoin(coin: CoinType): readonly DaemonNode[] {
  return presetsOf(coin).map((preset) => new DaemonNode({ coin, ...preset }));
}

export function defaultNodeForCoin(coin: CoinType): DaemonNode {
  const [first] = nodesForCoin(coin);
  if (!first) {
    throw new RangeError(`no preset nodes for ${coin}`);
  }
  return first;
}

/** Whether the host, at any port, has stopped serving. */
export function isRetiredNodeAddress(address: string): boolean {
  return retiredNodeHosts.includes(hostOf(address));
}

/** The preset that took the place of a node that has moved. */
export function movedPresetFor(coin: CoinType, address: string): DaemonNode | null {
  const moved = presetNodes.zano[movedZanoHosts.indexOf(hostOf(address))];
  return nodesForCoin(coin).find((node) => node.address === moved?.address) ?? null;
}

/** Whether the app has the node itself, or knows that it has moved or retired. It is then nobody's own. */
export function isKnownNode({ address, coin, isPreset }: DaemonNode): boolean {
  return isPreset || isRetiredNodeAddress(address) || movedPresetFor(coin, address) !== null;
}

function hostOf(address: string): string {
  return address.split(':', 1)[0] ?? '';
}
