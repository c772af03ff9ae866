import type { DaemonNode } from '#/core/nodes/daemon_node';
import type { NodeProbeResult } from '#/core/nodes/node_probe_result';
import { Value } from '#/toolkit/value';

export class NodePickerState extends Value<{
  readonly activeNode: DaemonNode;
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
