import type { RpcMethods } from './json_rpc';
import { JsonRpcServer } from './json_rpc_server';
import type { ChainNode } from './local_server';

export class EthereumNode extends JsonRpcServer implements ChainNode {
  height = 24_000_000;
  isOnWrongChain = false;

  readonly methods: RpcMethods = {
    eth_blockNumber: () => quantity(this.height),
    eth_chainId: () => quantity(this.isOnWrongChain ? 56 : 1),
  };
}

function quantity(value: number): string {
  return `0x${value.toString(16)}`;
}
