import { HomeMessages } from '#/l10n/home_messages';
import { sl } from '#/toolkit/locator';
import { useListenable } from '#/toolkit/use_listenable';
import { type Failure, NetworkFailure, WordedFailure } from '../error/failures';
import { connectivityMonitorToken } from '../network/connectivity_monitor';
import type { NodeConnection } from './node_connection';
import { nodeMonitorToken } from './node_monitor';

/** The device is connected, but the wallet's node doesn't answer. */
class UnreachableNodeFailure extends WordedFailure {
  constructor(node: string) {
    super(HomeMessages.nodeBannerFailed(node));
  }
}

/**
 * For what the open wallet has asked its chain in vain: blames the wallet's node where the home does too, and not the user's
 * connection.
 */
export function toldFailure<F extends Failure | null>(
  failure: F,
  connection = connectionAtHome(),
): F | Failure {
  return failure instanceof NetworkFailure && connection?.state === 'unreachable'
    ? new UnreachableNodeFailure(connection.node.label)
    : failure;
}

/** Without a network the home speaks of no node. */
function connectionAtHome(): NodeConnection | null {
  const isOffline = sl.peek(connectivityMonitorToken)?.isOffline;
  return isOffline ? null : (sl.peek(nodeMonitorToken)?.connection ?? null);
}

/** The same for a failure that stays in sight, while more comes to be known of the node. */
export function useToldFailure(failure: Failure | null): Failure | null {
  const connection = useListenable(sl.get(nodeMonitorToken), (monitor) => monitor.connection);
  return toldFailure(failure, connection);
}
