/*
 * Plays a Monero daemon that answers `get_info`, both as a JSON-RPC method and at a path of its
 * own. Both ways call the same function, which reads height and network at each question, so a
 * change to those fields shows in the next answer.
 */
import type { RpcMethods } from '../servers/json_rpc';
import { JsonRpcServer } from '../servers/json_rpc_server';
import type { ChainNode } from '../servers/local_server';

/** It tells of itself, as wallets ask and as probes do, and has no blocks. */
export class MoneroDaemon extends JsonRpcServer implements ChainNode {
  height = 3_500_000;
  isOnWrongChain = false;
  protected override readonly path = '/json_rpc';

  readonly methods: RpcMethods = {
    get_info: () => ({
      status: 'OK',
      height: this.height,
      nettype: this.isOnWrongChain ? 'stagenet' : 'mainnet',
      version: '0.18.4.4-release',
    }),
  };

  protected override answer(url: URL, body: string): unknown {
    if (url.pathname !== '/get_info') {
      return super.answer(url, body);
    }
    // Noted here because this path doesn't reach the inherited `answer`.
    this.requests.push(url.pathname);
    return this.methods.get_info?.(null);
  }
}
