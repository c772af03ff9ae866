import { TronProtocol } from '../../money/coin_protocol';
import { nodeHost } from '../../nodes/node_host';
import { CheckedNode } from '../sync/checked_node';
import { WrongNetworkException } from '../sync/wrong_network_exception';
import type { TronRpc } from './tron_rpc_client';

export class TronNode extends CheckedNode<TronRpc> {
  readonly #rpc: TronRpc;
  readonly #url: string;

  constructor(url: string, rpc: TronRpc) {
    super();
    this.#url = url;
    this.#rpc = rpc;
  }

  protected async check(): Promise<TronRpc> {
    const { blockID } = await this.#rpc.post('getblockbynum', { num: 0 });
    if (blockID !== TronProtocol.mainnetGenesisId) {
      throw new WrongNetworkException(`The node at ${nodeHost(this.#url)} is not on TRON mainnet`);
    }
    return this.#rpc;
  }
}
