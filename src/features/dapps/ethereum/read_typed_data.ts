import type { Asset } from '#/core/assets/asset';
import { EthRpcError } from '../frame/eth_rpc_error';
import type { EthRpcRequest } from '../frame/eth_rpc_request';
import type { StructuredData } from './eth_requests';
import { EthTypedData, EthTypedDataException } from './eth_typed_data';
import { requireAccount } from './require_account';
import { isAllIn, tokenOrdersIn } from './token_orders_in';

interface ReadTypedData {
  readonly digest: Uint8Array;
  readonly subject: StructuredData;
}

/** What a page wants signed for a contract. People see the very object that is signed. Throws an `EthRpcError`. */
export function readTypedData(
  request: EthRpcRequest,
  account: string,
  tokens: readonly Asset[],
): ReadTypedData {
  requireAccount(request.at(0), account, '[address, typedData]');
  try {
    const data = EthTypedData.parse(request.at(1), request.method.endsWith('_v3') ? 'V3' : 'V4');
    const { digest, namesChain, summary } = data;
    const orders = tokenOrdersIn(summary, tokens, account);
    const isUnseen = !namesChain || !isAllIn(orders, summary);
    return { digest, subject: { kind: 'typedData', data, summary, orders, isUnseen } };
  } catch (error) {
    throw error instanceof EthTypedDataException ? EthRpcError.invalidParams(error.message) : error;
  }
}
