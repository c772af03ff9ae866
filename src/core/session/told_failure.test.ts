/*
 * Checks when a network failure is reworded to blame the wallet's node. The table passes the
 * connection in, so it needs no registered services; the last test leaves it out and goes through
 * the locator.
 */
import { expect, test } from 'vitest';
import { sl } from '#/toolkit/locator';
import { CoinType } from '../coins/coin_type';
import { type Failure, NetworkFailure, ServerFailure } from '../error/failures';
import { type ConnectivityMonitor, connectivityMonitorToken } from '../network/connectivity_monitor';
import { DaemonNode } from '../nodes/daemon_node';
import { NodeConnection, type NodeConnectionState } from './node_connection';
import { type NodeMonitor, nodeMonitorToken } from './node_monitor';
import { toldFailure } from './told_failure';

const node = DaemonNode.custom(CoinType.bitcoin, '127.0.0.1:50001') as DaemonNode;

// Only the first row has both conditions, a `NetworkFailure` and an unreachable node. Each other
// row breaks one of them and keeps the failure's own sentence.
test.each<[Failure, NodeConnectionState, string]>([
  [new NetworkFailure(''), 'unreachable', "Can't sync with 127.0.0.1:50001"],
  [new NetworkFailure(''), 'answering', 'No connection. Check your internet and try again.'],
  [new ServerFailure(''), 'unreachable', 'The server returned an error. Please try again in a moment.'],
])('%o while the node is %s: %s', (failure, state, sentence) => {
  const connection = new NodeConnection({ node, state, blocksBehind: 0, since: new Date(0) });
  expect(toldFailure(failure, connection).localizedMessage()).toBe(sentence);
});

test('a device without a network is to blame itself', () => {
  const connection = new NodeConnection({ node, state: 'unreachable', blocksBehind: 0, since: new Date(0) });
  const connectivity = { isOffline: false };
  sl.registerSingleton(nodeMonitorToken, { connection } as NodeMonitor);
  sl.registerSingleton(connectivityMonitorToken, connectivity as ConnectivityMonitor);
  const failure = new NetworkFailure('');
  expect(toldFailure(failure)).not.toBe(failure);
  // The connection is looked up at each call, so changing the registered object is enough.
  // Offline, the lookup gives null although the node is still unreachable, and the same failure
  // object comes back.
  connectivity.isOffline = true;
  expect(toldFailure(failure)).toBe(failure);
});
