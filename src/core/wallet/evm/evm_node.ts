import { nodeHost } from '../../nodes/node_host';
import { CheckedNode } from '../sync/checked_node';
import { WrongNetworkException } from '../sync/wrong_network_exception';
import type { EvmRpc } from './evm_rpc_client';
import { hexToInt } from './hex_quantity';

const mainnet = 1;

export class EvmNode extends CheckedNode<EvmRpc> {
  readonly #rpc: EvmRpc;
  readonly #url: string;

  constructor(url: string, rpc: EvmRpc) {
    super();
    this.#url = url;
    this.#rpc = rpc;
  }

  protected async check(): Promise<EvmRpc> {
    const chainId = hexToInt(await this.#rpc.call('eth_chainId'));
    if (chainId !== mainnet) {
      throw new WrongNetworkException(
        `The node at ${nodeHost(this.#url)} is on the wrong network (chain id ${chainId}, expected ${mainnet})`,
      );
    }
    return this.#rpc;
  }
}
