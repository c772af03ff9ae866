import { delay } from '#/toolkit/timers';
import type { DaemonNode } from '../daemon_node';
import { NodeLatencyProbe } from '../node_latency_probe';
import { NodeProbeStrategy, type ProbeAnswer } from '../probes/node_probe_strategy';

/** A latency in milliseconds, a whole answer, or null: silence until the deadline, or a failure without one. */
type Sample = number | ProbeAnswer | null;

/**
 * Nodes of all coins without a network, by address. The last sample of a node is given again and again; nodes without
 * any are silent.
 */
export class ScriptedNodes extends NodeProbeStrategy {
  protected readonly protocol = 'Scripted';
  readonly samples = new Map<string, readonly Sample[]>();
  readonly asked: { readonly address: string; readonly deadline: number | null }[] = [];

  readonly probe = new NodeLatencyProbe(async () => ({
    zano: this,
    monero: this,
    bitcoin: this,
    ethereum: this,
    zcash: this,
    tron: this,
    bitcoinCash: this,
    solana: this,
  }));

  protected async ask({ address }: DaemonNode, deadline: number | null): Promise<ProbeAnswer> {
    this.asked.push({ address, deadline });
    const [sample = null, ...next] = this.samples.get(address) ?? [];
    if (next.length > 0) {
      this.samples.set(address, next);
    }
    const answer = typeof sample === 'number' ? { latency: sample, height: 1_000 } : sample;
    await delay(Math.min(answer?.latency ?? deadline ?? 0, deadline ?? Number.POSITIVE_INFINITY));
    if (!answer || (deadline !== null && answer.latency > deadline)) {
      throw new Error('no answer');
    }
    return answer;
  }
}
