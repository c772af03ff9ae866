import { Value } from '#/toolkit/value';
import type { DaemonNode } from '../nodes/daemon_node';

/**
 * - unknown: the node has had no time to answer yet, or nobody asks it any more
 * - answering: all is well
 * - behind: it answers, but lacks blocks that other nodes have
 * - unreachable: it has given no answer of use for a while
 */
export type NodeConnectionState = 'unknown' | 'answering' | 'behind' | 'unreachable';

/** How the open wallet gets on with its node. All screens draw this. */
export class NodeConnection extends Value<{
  /** The one that is really asked, which need not be the one that was chosen. */
  readonly node: DaemonNode;
  readonly state: NodeConnectionState;
  /** How many blocks it lacks; 0 unless it is behind. */
  readonly blocksBehind: number;
  /** Since when it has been in this state. */
  readonly since: Date;
}> {}
