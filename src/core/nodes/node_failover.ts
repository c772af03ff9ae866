import type { CoinType } from '../coins/coin_type';
import { AppLogger } from '../utils/logger';
import type { DaemonNode } from './daemon_node';
import { engineNodeAddress } from './engine_node_address';
import type { NodeSelectionService } from './node_selection_service';

/**
 * Gives a wallet whose node keeps failing the address of another one, or null. `tried` has the nodes that it gave up
 * on, as "host:port".
 */
export type NodeFailover = (currentUrl: string, tried: ReadonlySet<string>) => Promise<string | null>;

/** Tells a wallet whether its node answers at all. */
export type NodeHealthCheck = (url: string) => Promise<boolean>;

export function buildNodeFailover(service: NodeSelectionService, coin: CoinType): NodeFailover {
  return async (currentUrl, tried) => {
    // The user's own node was left first, and may be well again when the presets are not.
    const node = (await service.fastestReachableNode(coin, tried)) ?? (await service.healthyChosenNode(coin));
    if (!node || engineNodeAddress(node.url) === engineNodeAddress(currentUrl)) {
      return null;
    }
    if (service.selectionSource(coin) === 'auto') {
      await record(service, node);
    } else {
      AppLogger.i(
        `Node failover (${coin.name}): using ${node.address} for this session only — the manual selection is kept.`,
      );
    }
    return node.url;
  };
}

/** Never fails: a wallet has to leave a dead node also when the disk is full. */
async function record(service: NodeSelectionService, node: DaemonNode): Promise<void> {
  const { coin, address } = node;
  try {
    await service.recordAutoSelection(node);
    AppLogger.i(`Node failover (${coin.name}): recorded ${address} as the new automatic selection.`);
  } catch (error) {
    AppLogger.w(`Node failover (${coin.name}): using ${address}, which could not be recorded (${error}).`);
  }
}

export function buildNodeHealthCheck(service: NodeSelectionService, coin: CoinType): NodeHealthCheck {
  return (url) => service.isNodeReachable(coin, engineNodeAddress(url));
}
