import { isJsonObject } from '../../utils/json_object';
import type { DaemonNode } from '../daemon_node';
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
    const height = quantityIn(json, 1);
    const chainId = quantityIn(json, 2);
    return {
      latency,
      height: chainId === mainnet && height ? height : null,
      wrongChain: chainId !== null && chainId !== mainnet,
    };
  }
}

/** The result with this id in the answer to a batch, written as hexadecimal text. */
function quantityIn(batch: unknown, id: number): number | null {
  const answers = Array.isArray(batch) ? batch.filter(isJsonObject) : [];
  for (const { id: answered, result } of answers) {
    if (answered === id && typeof result === 'string' && /^(0x)?[0-9a-f]+$/i.test(result)) {
      return Number.parseInt(result, 16);
    }
  }
  return null;
}
