/*
 * Asks a Solana node for its slot and, unless remembered for the address, its genesis hash in the
 * same batch. Only the mainnet hash lets the slot become a height, counted in tens of slots. The
 * Helius key is used for the request's URL and stripped from error text before that is logged.
 */
import { AppLogger } from '../../utils/logger';
import type { DaemonNode } from '../daemon_node';
import { stripApiKey, withHeliusKey } from '../helius_key';
import { batchResults } from './batch_results';
import { NodeProbeStrategy, type ProbeAnswer } from './node_probe_strategy';
import type { ProbeHttp } from './probe_http';
import { readHeight } from './read_height';
import { RememberedChains } from './remembered_chains';
import { slotsPerHeight } from './slots_per_height';

const mainnetGenesis = '5eykt4UsFv8P8NJdTREpY1vzqKqZKvdpKuc147dw2N9d';

export class SolanaProbeStrategy extends NodeProbeStrategy {
  protected readonly protocol = 'Solana';
  readonly #http: ProbeHttp;
  readonly #heliusKey: string;
  readonly #genesisHashes = new RememberedChains<string>();

  constructor(http: ProbeHttp, heliusKey: string) {
    super();
    this.#http = http;
    this.#heliusKey = heliusKey;
  }

  protected async ask({ url, address }: DaemonNode, deadline: number | null): Promise<ProbeAnswer> {
    const slotRequest = { jsonrpc: '2.0', id: 1, method: 'getSlot', params: [{ commitment: 'confirmed' }] };
    const genesisRequest = { jsonrpc: '2.0', id: 2, method: 'getGenesisHash' };
    const known = this.#genesisHashes.get(address);
    const { latency, json } = await this.#http.post(
      withHeliusKey(url, this.#heliusKey),
      known === undefined ? [slotRequest, genesisRequest] : [slotRequest],
      deadline,
    );
    const results = batchResults(json);
    const told = results.get(genesisRequest.id);
    const genesis = known ?? told;
    // With neither a remembered hash nor a told one the chain is unknown: no height, but no wrong
    // chain either. Nothing is stored, so the next probe asks again.
    if (typeof genesis !== 'string') {
      return { latency, height: null };
    }
    // Storing a remembered hash again would push back its expiry with each probe.
    if (known === undefined) {
      this.#genesisHashes.set(address, genesis);
    }
    if (genesis !== mainnetGenesis) {
      AppLogger.d(`Solana probe: ${address} is on another cluster`);
      return { latency, height: null, wrongChain: true };
    }
    const slot = readHeight(results.get(slotRequest.id));
    // Slot 345678 becomes height 34567.
    return { latency, height: slot === null ? null : Math.trunc(slot / slotsPerHeight) };
  }

  /**
   * The request's URL can carry the key, and an error may quote that URL. `sample` logs what this
   * returns.
   */
  protected override describe(error: unknown): string {
    return stripApiKey(String(error), this.#heliusKey);
  }
}
