import { blocksBehind } from '#/core/nodes/blocks_behind';
import type { DaemonNode } from '#/core/nodes/daemon_node';
import type { NodeProbeResult } from '#/core/nodes/node_probe_result';
import type { NodeConnection } from '#/core/session/node_connection';
import { Value } from '#/toolkit/value';

export interface NodeVerdict {
  /** Null: it is being asked. */
  readonly result: NodeProbeResult | null;
  readonly blocksBehind: number;
  /** It may answer, but the open wallet doesn't get on with it. */
  readonly cannotSync: boolean;
}

export class NodePickerState extends Value<{
  /** The one that is to be used. */
  readonly activeNode: DaemonNode;
  /** How the open wallet gets on with the node that it really asks. Null unless it is one of this coin. */
  readonly connection: NodeConnection | null;
  /** The presets, then those that the user added. */
  readonly nodes: readonly DaemonNode[];
  /** By address. A node without one is being asked. */
  readonly results: ReadonlyMap<string, NodeProbeResult>;
  readonly isProbing: boolean;
  /** The fastest preset is used, not one that the user chose. */
  readonly isAutomatic: boolean;
  readonly isPickingFastest: boolean;
  /** The address of the node that the wallet is being led to. */
  readonly switchingTo: string | null;
  /** What stands in the field for another node. */
  readonly typedAddress: string;
}> {
  get nodeInUse(): DaemonNode {
    return this.connection?.node ?? this.activeNode;
  }

  /** What a row says of its node, so that it says of the one in use what the home says too. */
  verdictOn({ address }: DaemonNode): NodeVerdict {
    const result = this.results.get(address) ?? null;
    const own = this.connection?.node.address === address ? this.connection : null;
    return {
      result,
      blocksBehind: own ? own.blocksBehind : result ? blocksBehind(result, this.results.values()) : 0,
      cannotSync: own?.state === 'unreachable',
    };
  }

  /** The fastest first, then those that have yet to answer, then those of no use. */
  get orderedNodes(): readonly DaemonNode[] {
    const rank = ({ address }: DaemonNode) => rankOf(this.results.get(address));
    return this.nodes.toSorted((a, b) => rank(a) - rank(b));
  }
}

function rankOf(result: NodeProbeResult | undefined): number {
  if (!result) {
    return 2 ** 30;
  }
  return result.wrongChain ? 2 ** 31 : (result.latencyMs ?? 2 ** 31);
}
