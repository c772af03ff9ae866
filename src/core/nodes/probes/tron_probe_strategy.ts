import { TronProtocol } from '../../money/coin_protocol';
import { jsonMember } from '../../utils/json_member';
import { AppLogger } from '../../utils/logger';
import type { DaemonNode } from '../daemon_node';
import { NodeProbeStrategy, type ProbeAnswer } from './node_probe_strategy';
import type { ProbeHttp } from './probe_http';
import { readHeight } from './read_height';
import { withinDeadline } from './within_deadline';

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
    const wrongChain = genesisId !== undefined && genesisId !== TronProtocol.mainnetGenesisId;
    if (wrongChain) {
      AppLogger.d(`TRON probe: ${node.address} is on another network`);
    }
    const height =
      genesisId === TronProtocol.mainnetGenesisId
        ? readHeight(jsonMember(json, 'block_header', 'raw_data', 'number'))
        : null;
    return { latency, height, wrongChain };
  }

  async #learnGenesis({ url, address }: DaemonNode): Promise<void> {
    if (this.#genesisIds.has(address)) {
      return;
    }
    const { json } = await this.#http.post(`${url}/wallet/getblockbynum`, { num: 0 }, null);
    const id = jsonMember(json, 'blockID');
    if (typeof id === 'string' && !this.#genesisIds.has(address)) {
      this.#genesisIds.set(address, id);
    }
  }
}
