import { isJsonObject } from '../../utils/json_object';
import { AppLogger } from '../../utils/logger';
import type { DaemonNode } from '../daemon_node';
import { NodeProbeStrategy, type ProbeAnswer } from './node_probe_strategy';
import type { ProbeHttp } from './probe_http';
import { withinDeadline } from './within_deadline';

const mainnetGenesis = '00000000000000001ebf88508a03865c71d452e25f4d51194196a1d22b6653dc';

export class TronProbeStrategy extends NodeProbeStrategy {
  protected readonly protocol = 'TRON';
  readonly #http: ProbeHttp;
  /** By address. */
  readonly #genesisIds = new Map<string, string>();

  constructor(http: ProbeHttp) {
    super();
    this.#http = http;
  }

  protected async ask(node: DaemonNode, deadline: number | null): Promise<ProbeAnswer> {
    const genesis = this.#learnGenesis(node);
    // Should the first answer fail, nobody waits for this one.
    genesis.catch(() => {});
    const { latency, json } = await this.#http.post(`${node.url}/wallet/getnowblock`, {}, deadline);
    await withinDeadline(genesis, deadline);
    const genesisId = this.#genesisIds.get(node.address);
    const wrongChain = genesisId !== undefined && genesisId !== mainnetGenesis;
    if (wrongChain) {
      AppLogger.d(`TRON probe: ${node.address} is on another network`);
    }
    return { latency, height: genesisId === mainnetGenesis ? heightOf(json) : null, wrongChain };
  }

  async #learnGenesis({ url, address }: DaemonNode): Promise<void> {
    if (this.#genesisIds.has(address)) {
      return;
    }
    const { json } = await this.#http.post(`${url}/wallet/getblockbynum`, { num: 0 }, null);
    if (isJsonObject(json) && typeof json.blockID === 'string' && !this.#genesisIds.has(address)) {
      this.#genesisIds.set(address, json.blockID);
    }
  }
}

function heightOf(block: unknown): number | null {
  const header = isJsonObject(block) ? block.block_header : null;
  const data = isJsonObject(header) ? header.raw_data : null;
  const height = isJsonObject(data) ? data.number : null;
  return Number.isSafeInteger(height) && Number(height) > 0 ? Number(height) : null;
}
