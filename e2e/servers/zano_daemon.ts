import type { RpcMethods } from './json_rpc';
import { JsonRpcServer } from './json_rpc_server';
import type { ChainNode } from './local_server';

/** On the wrong chain it is one that did not take part in the last hard fork. */
export class ZanoDaemon extends JsonRpcServer implements ChainNode {
  height = 3_000_000;
  isOnWrongChain = false;
  protected override readonly path = '/json_rpc';

  readonly methods: RpcMethods = {
    getinfo: () => ({
      status: 'OK',
      height: this.height,
      version: '2.2.3.608[1a2b3c4]',
      is_hardfok_active: Array.from({ length: 8 }, (_, fork) => fork < 7 || !this.isOnWrongChain),
    }),
  };
}
