import { Value } from '#/toolkit/value';
import type { DaemonNode } from './daemon_node';

export class NodeProbeResult extends Value<{
  readonly node: DaemonNode;
  /** Milliseconds from the request to its answer. Null: there was none. */
  readonly latency: number | null;
  /** Null when the node told none, or is not fit for use. */
  readonly height: number | null;
  readonly wrongChain: boolean;
}> {
  get healthy(): boolean {
    return this.latency !== null && this.height !== null && !this.wrongChain;
  }

  get latencyMs(): number | null {
    return this.latency === null ? null : Math.trunc(this.latency);
  }
}
