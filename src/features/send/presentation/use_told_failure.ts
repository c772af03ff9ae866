import { type Failure, NetworkFailure } from '#/core/error/failures';
import { nodeMonitorToken } from '#/core/session/node_monitor';
import { sl } from '#/toolkit/locator';
import { useListenable } from '#/toolkit/use_listenable';
import { NoFeeRateFailure, UnreachableNodeFailure } from '../domain/send_failures';

/** Blames the wallet's node where the home does too, and not the user's connection. */
export function useToldFailure(failure: Failure | null): Failure | null {
  const connection = useListenable(sl.get(nodeMonitorToken), (monitor) => monitor.connection);
  const isUnanswered = failure instanceof NetworkFailure || failure instanceof NoFeeRateFailure;
  return isUnanswered && connection?.state === 'unreachable'
    ? new UnreachableNodeFailure(connection.node.label)
    : failure;
}
