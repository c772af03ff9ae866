import { token } from '#/toolkit/locator';
import type { CoinName } from '../coins/coin_type';
import type { DaemonNode } from './daemon_node';
import type { NodeProbeResult } from './node_probe_result';
import type { NodeProbeStrategy } from './probes/node_probe_strategy';
import { settleEarly } from './settle_early';

type ProbeStrategies = Readonly<Record<CoinName, NodeProbeStrategy>>;

interface ProbeOptions {
  /** Milliseconds for a node. */
  readonly deadline?: number;
}

interface ProbeAllOptions extends ProbeOptions {
  /** Don't wait for the slowest once so many are healthy… */
  readonly settleAfterHealthy?: number;
  /** …and the nodes of these addresses have answered or failed. */
  readonly settleRequiresAddresses?: ReadonlySet<string>;
}

/** Measures how fast nodes answer, and whether they are fit for use. It never rejects for a bad node. */
export class NodeLatencyProbe {
  readonly #loadStrategies: () => Promise<ProbeStrategies>;
  #strategies: Promise<ProbeStrategies> | null = null;

  /** `loadStrategies` runs when the first node is asked, and again after it has failed. */
  constructor(loadStrategies: () => Promise<ProbeStrategies>) {
    this.#loadStrategies = loadStrategies;
  }

  /** The faster of two samples: the first one may have paid for the connection. */
  async probe(node: DaemonNode, { deadline }: ProbeOptions = {}): Promise<NodeProbeResult> {
    const strategy = (await this.#load())[node.coin.name];
    const start = performance.now();
    const first = await strategy.sample(node, deadline ?? null);
    const rest = deadline === undefined ? null : deadline - (performance.now() - start);
    if (first.latency === null || (rest !== null && rest <= 0)) {
      return first;
    }
    const second = await strategy.sample(node, rest);
    if (second.latency === null) {
      return first;
    }
    const faster = second.latency < first.latency ? second : first;
    return faster.copyWith({
      height: faster.height ?? first.height ?? second.height,
      wrongChain: first.wrongChain || second.wrongChain,
    });
  }

  /** All at once; the results in the order of the nodes. */
  probeAll(
    nodes: readonly DaemonNode[],
    { deadline, settleAfterHealthy, settleRequiresAddresses = new Set() }: ProbeAllOptions = {},
  ): Promise<readonly NodeProbeResult[]> {
    const probes = nodes.map((node) => this.probe(node, { deadline }));
    if (settleAfterHealthy === undefined || nodes.length === 0) {
      return Promise.all(probes);
    }
    const required = [...nodes.keys()].filter((index) =>
      settleRequiresAddresses.has(nodes[index]?.address ?? ''),
    );
    return settleEarly(probes, { afterHealthy: settleAfterHealthy, required });
  }

  #load(): Promise<ProbeStrategies> {
    this.#strategies ??= this.#loadStrategies().catch((error) => {
      this.#strategies = null;
      throw error;
    });
    return this.#strategies;
  }
}

export const nodeLatencyProbeToken = token<NodeLatencyProbe>('NodeLatencyProbe');
