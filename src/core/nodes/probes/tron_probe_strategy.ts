/*
 * Probes a TRON node with two requests that overlap: the newest block gives latency and height,
 * and block 0 tells the network by its id. That id is remembered by address, so that probes soon
 * after send only the first request.
 */
import { TronProtocol } from '../../money/coin_protocol';
import { jsonMember } from '../../utils/json_member';
import { AppLogger } from '../../utils/logger';
import type { DaemonNode } from '../daemon_node';
import { NodeProbeStrategy, type ProbeAnswer } from './node_probe_strategy';
import type { ProbeHttp } from './probe_http';
import { readHeight } from './read_height';
import { RememberedChains } from './remembered_chains';
import { withinDeadline } from './within_deadline';

export class TronProbeStrategy extends NodeProbeStrategy {
  protected readonly protocol = 'TRON';
  readonly #http: ProbeHttp;
  readonly #genesisIds = new RememberedChains<string>();

  constructor(http: ProbeHttp) {
    super();
    this.#http = http;
  }

  protected async ask(node: DaemonNode, deadline: number | null): Promise<ProbeAnswer> {
    // Started before the other request and awaited after it, so that the node needn't be waited
    // for twice in a row. The latency doesn't include it.
    const genesis = this.#genesisOf(node);
    // Should the first answer fail, nobody waits for this one.
    genesis.catch(() => {});
    const { latency, json } = await this.#http.post(`${node.url}/wallet/getnowblock`, {}, deadline);
    // The deadline counts anew from here. When it passes, the whole probe fails, even though the
    // newest block has arrived.
    const genesisId = await withinDeadline(genesis, deadline);
    const wrongChain = genesisId !== null && genesisId !== TronProtocol.mainnetGenesisId;
    if (wrongChain) {
      AppLogger.d(`TRON probe: ${node.address} is on another network`);
    }
    const height =
      genesisId === TronProtocol.mainnetGenesisId
        ? readHeight(jsonMember(json, 'block_header', 'raw_data', 'number'))
        : null;
    return { latency, height, wrongChain };
  }

  /** Null: it doesn't tell. */
  async #genesisOf({ url, address }: DaemonNode): Promise<string | null> {
    const known = this.#genesisIds.get(address);
    if (known !== undefined) {
      return known;
    }
    // Without a deadline here, the request can outlive the probe that gave up on it, and its id
    // still be remembered for the next one.
    const { json } = await this.#http.post(`${url}/wallet/getblockbynum`, { num: 0 }, null);
    const id = jsonMember(json, 'blockID');
    // An answer without an id isn't remembered, so the next probe asks again.
    if (typeof id !== 'string') {
      return null;
    }
    this.#genesisIds.set(address, id);
    return id;
  }
}
