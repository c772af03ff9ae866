import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { EthRpcError } from '../frame/eth_rpc_error';
import type { EthRpcRequest } from '../frame/eth_rpc_request';

interface WatchedAsset {
  readonly type: unknown;
  readonly options: JsonObject;
}

/** What a page wants the wallet to show, as EIP-747 has it. Throws an `EthRpcError`. */
export function watchedAssetIn(request: EthRpcRequest): WatchedAsset {
  const wanted = isJsonObject(request.params) ? request.params : request.at(0);
  if (!isJsonObject(wanted)) {
    throw EthRpcError.invalidParams('expected {type, options}');
  }
  const { options, type } = wanted;
  return { type, options: isJsonObject(options) ? options : {} };
}
