import { nodeHost } from '../../../nodes/node_host';
import { CheckedNode } from '../../sync/checked_node';
import { type SolanaRpc, SolanaWrongNetworkException } from './solana_rpc';

const mainnetGenesis = '5eykt4UsFv8P8NJdTREpY1vzqKqZKvdpKuc147dw2N9d';

export class SolanaNode extends CheckedNode<SolanaRpc> {
  readonly #rpc: SolanaRpc;

  constructor(rpc: SolanaRpc) {
    super();
    this.#rpc = rpc;
  }

  protected async check(): Promise<SolanaRpc> {
    requireMainnet(this.#rpc, await this.#rpc.request('getGenesisHash'));
    return this.#rpc;
  }
}

/** Test networks have the same addresses, so a payment there would look like a real one. */
export function requireMainnet({ url }: SolanaRpc, genesisHash: unknown): void {
  if (genesisHash !== mainnetGenesis) {
    throw new SolanaWrongNetworkException(nodeHost(url));
  }
}
