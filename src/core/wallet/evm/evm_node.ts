import { TransactionException } from '../../error/transaction_errors';
import { nodeHost } from '../../nodes/node_host';
import type { EvmRpc } from './evm_rpc_client';
import { hexToInt } from './hex_quantity';

const mainnet = 1;

/** The node that a wallet is at. Another node is another object, so that what one has answered never vouches for it. */
export class EvmNode {
  readonly #rpc: EvmRpc;
  readonly #url: string;
  #checked: Promise<EvmRpc> | null = null;

  constructor(url: string, rpc: EvmRpc) {
    this.#url = url;
    this.#rpc = rpc;
  }

  /** Throws while the node can't be asked, or is on another chain. */
  async onMainnet(): Promise<EvmRpc> {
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

  async #check(): Promise<EvmRpc> {
    const chainId = hexToInt(await this.#rpc.call('eth_chainId'));
    if (chainId !== mainnet) {
      throw new TransactionException(
        `The node at ${nodeHost(this.#url)} is on the wrong network (chain id ${chainId}, expected ${mainnet})`,
      );
    }
    return this.#rpc;
  }
}
