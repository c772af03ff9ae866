/*
 * Parses the typed data that a page sends and pairs its digest with what people read of it. The
 * request carries the account first and the data second. structuredDataOf needs no request, only
 * parsed data.
 */
import type { Asset } from '#/core/assets/asset';
import { EthRpcError } from '../frame/eth_rpc_error';
import type { EthRpcRequest } from '../frame/eth_rpc_request';
import type { StructuredData } from './eth_requests';
import { EthTypedData, EthTypedDataException } from './eth_typed_data';
import { requireAccount } from './require_account';
import { tokensNamedIn } from './tokens_named_in';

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
    // Any method without the _v3 ending is parsed as V4.
    const data = EthTypedData.parse(request.at(1), request.method.endsWith('_v3') ? 'V3' : 'V4');
    const { digest } = data;
    return { digest, subject: structuredDataOf(data, account, tokens) };
  } catch (error) {
    // Only a failed parse becomes an error about the page's parameters. Others pass on unchanged.
    throw error instanceof EthTypedDataException ? EthRpcError.invalidParams(error.message) : error;
  }
}

/** What people read of it. Throws an `EthTypedDataException`. */
export function structuredDataOf(
  data: EthTypedData,
  account: string,
  tokens: readonly Asset[],
): StructuredData {
  const { namesChain, summary } = data;
  const { end, etherCall, isShared, isWhole, orders, price } = data.readFor(account, tokens);
  // Without a chain even a fully read signature counts as unseen, and a price is then withheld as
  // null. One that was left out stays undefined.
  const isUnseen = !namesChain || !isWhole;
  return {
    kind: 'typedData',
    data,
    summary,
    orders,
    etherCall,
    price: price && (isUnseen ? null : price),
    end,
    isShared,
    isUnseen,
    named: orders.length > 0 ? [] : tokensNamedIn(summary, tokens),
  };
}
