import { isJsonObject } from '#/core/utils/json_object';
import { EthRpcError } from './eth_rpc_error';
import type { EthRpcRequest } from './eth_rpc_request';
import { parseQuantity } from './parse_quantity';

/** Pages ask for the network that they want. Throws an `EthRpcError` unless it is the wallet's own, such as "0x1". */
export function requireThisChain(request: EthRpcRequest, chainIdHex: string): void {
  const wanted = request.at(0);
  const id = isJsonObject(wanted) ? parseQuantity(wanted.chainId) : null;
  if (id === null) {
    throw EthRpcError.invalidParams('expected [{chainId}]');
  }
  if (id !== BigInt(chainIdHex)) {
    throw new EthRpcError(
      4902,
      `Unrecognized chain ID 0x${id.toString(16)}. This wallet is connected to ${chainIdHex} only.`,
    );
  }
}
