/*
 * Answers `get_info` from its fields at the time of the call, so a test can change `height` or
 * `isOnWrongChain` while it runs; only `nettype` tells the wrong chain.
 */
import type { RpcMethods } from './json_rpc';
import { JsonRpcServer } from './json_rpc_server';
import type { ChainNode } from './local_server';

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
}
