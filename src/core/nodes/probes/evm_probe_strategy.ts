/*
 * Asks an Ethereum node for its block number and chain id in one batch, so that a single round
 * trip gives latency, height and chain. The height counts only when the chain id is 1.
 */
import type { DaemonNode } from '../daemon_node';
import { batchResults } from './batch_results';
import { NodeProbeStrategy, type ProbeAnswer } from './node_probe_strategy';
import type { ProbeHttp } from './probe_http';

const mainnet = 1;

export class EvmProbeStrategy extends NodeProbeStrategy {
  protected readonly protocol = 'EVM';
  readonly #http: ProbeHttp;

  constructor(http: ProbeHttp) {
    super();
    this.#http = http;
  }

  protected async ask(node: DaemonNode, deadline: number | null): Promise<ProbeAnswer> {
    const { latency, json } = await this.#http.post(
      node.url,
      [
        { jsonrpc: '2.0', id: 1, method: 'eth_blockNumber' },
        { jsonrpc: '2.0', id: 2, method: 'eth_chainId' },
      ],
      deadline,
    );
    const results = batchResults(json);
    const height = readQuantity(results.get(1));
    const chainId = readQuantity(results.get(2));
    // An unreadable chain id gives no height, yet isn't held against the node as a wrong chain;
    // "0x89", which is 137, is. A height of zero counts as none.
    return {
      latency,
      height: chainId === mainnet && height ? height : null,
      wrongChain: chainId !== null && chainId !== mainnet,
    };
  }
}

/** Hexadecimal text. Null for anything else. */
function readQuantity(value: unknown): number | null {
  return typeof value === 'string' && /^(0x)?[0-9a-f]+$/i.test(value) ? Number.parseInt(value, 16) : null;
}
