import { TransactionException } from '../../error/transaction_errors';
import { nodeHost } from '../../nodes/node_host';
import type { TronRpc } from './tron_rpc_client';

const mainnetGenesis = '00000000000000001ebf88508a03865c71d452e25f4d51194196a1d22b6653dc';

/** The node that a wallet is at. Another node is another object, so that what one has answered never vouches for it. */
export class TronNode {
  readonly #rpc: TronRpc;
  readonly #url: string;
  #checked: Promise<TronRpc> | null = null;

  constructor(url: string, rpc: TronRpc) {
    this.#url = url;
    this.#rpc = rpc;
  }

  /** Throws while the node can't be asked, or is on another chain. */
  async onMainnet(): Promise<TronRpc> {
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

  async #check(): Promise<TronRpc> {
    const { blockID } = await this.#rpc.post('getblockbynum', { num: 0 });
    if (blockID !== mainnetGenesis) {
      throw new TransactionException(`The node at ${nodeHost(this.#url)} is not on TRON mainnet`);
    }
    return this.#rpc;
  }
}
