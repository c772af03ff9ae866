import { nodeHost } from '../../../nodes/node_host';
import { type SolanaRpc, SolanaWrongNetworkException } from './solana_rpc';

const mainnetGenesis = '5eykt4UsFv8P8NJdTREpY1vzqKqZKvdpKuc147dw2N9d';

/** The node that a wallet is at. Another node is another object, so that what one has answered never vouches for it. */
export class SolanaNode {
  readonly #rpc: SolanaRpc;
  #checked: Promise<SolanaRpc> | null = null;

  constructor(rpc: SolanaRpc) {
    this.#rpc = rpc;
  }

  /** Throws while the node can't be asked, or is on another network. */
  async onMainnet(): Promise<SolanaRpc> {
    const checked = this.#checked ?? this.#check();
    this.#checked = checked;
    try {
      return await checked;
    } catch (error) {
      if (this.#checked === checked) {
        this.#checked = null;
      }
      throw error;
    }
  }

  async #check(): Promise<SolanaRpc> {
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
