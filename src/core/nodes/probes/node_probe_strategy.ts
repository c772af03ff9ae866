import { AppLogger } from '../../utils/logger';
import type { DaemonNode } from '../daemon_node';
import { NodeProbeResult } from '../node_probe_result';
import { ProbeTimeoutException } from './within_deadline';

export interface ProbeAnswer {
  readonly latency: number;
  readonly height: number | null;
  readonly wrongChain?: boolean;
}

/** Asks a node for its height, and whether it serves the right chain, in the protocol of that chain. */
export abstract class NodeProbeStrategy {
  /** As log lines begin. */
  protected abstract readonly protocol: string;

  /** Rejects when the node gave no answer. Deadlines are in milliseconds. */
  protected abstract ask(node: DaemonNode, deadline: number | null): Promise<ProbeAnswer>;

  /** Never rejects: whatever goes wrong makes a result without a latency. */
  async sample(node: DaemonNode, deadline: number | null): Promise<NodeProbeResult> {
    try {
      const { latency, height, wrongChain = false } = await this.ask(node, deadline);
      return new NodeProbeResult({ node, latency, height, wrongChain });
    } catch (error) {
      const outcome =
        error instanceof ProbeTimeoutException
          ? `timed out for ${node.address}`
          : `failed for ${node.address}: ${this.describe(error)}`;
      AppLogger.d(`${this.protocol} probe ${outcome}`);
      return new NodeProbeResult({ node, latency: null, height: null, wrongChain: false });
    }
  }

  protected describe(error: unknown): string {
    return String(error);
  }
}
