/*
 * Tells its slot and the hash of its genesis block, both read from its fields at each call. The
 * wrong chain differs by the hash alone.
 */
import type { RpcMethods } from './json_rpc';
import { JsonRpcServer } from './json_rpc_server';
import type { ChainNode } from './local_server';

const mainnet = '5eykt4UsFv8P8NJdTREpY1vzqKqZKvdpKuc147dw2N9d';
const devnet = 'EtWTRABZaYq6iMfeYKouRu166VU2xqa1wcaWoxPkrZBG';

export class SolanaNode extends JsonRpcServer implements ChainNode {
  /** In slots. */
  height = 400_000_000;
  isOnWrongChain = false;

  readonly methods: RpcMethods = {
    getSlot: () => this.height,
    getGenesisHash: () => (this.isOnWrongChain ? devnet : mainnet),
  };
}
