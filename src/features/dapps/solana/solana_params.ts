import { base64 } from '@scure/base';
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { EthRpcError } from '../frame/eth_rpc_error';

/** The only network that the wallet is on, as Solana's web apps name it. */
export const solanaChain = 'solana:mainnet';

/** In characters of base64. The network takes no longer ones. */
const longestTransaction = 2_048;
const mostTransactions = 20;

/** The params of a request that wants a signature of this very wallet. */
export function signingParams(params: unknown, address: string): JsonObject {
  if (!isJsonObject(params)) {
    throw EthRpcError.invalidParams('expected an object of named params');
  }
  if (params.address !== address) {
    throw EthRpcError.unauthorized();
  }
  if ((params.chain ?? solanaChain) !== solanaChain) {
    throw new EthRpcError(4901, `This wallet is connected to ${solanaChain} only.`);
  }
  return params;
}

export function transactionIn(value: unknown): Uint8Array {
  return bytesIn(value, longestTransaction);
}

export function transactionsIn(values: unknown): readonly Uint8Array[] {
  if (!Array.isArray(values) || values.length === 0) {
    throw EthRpcError.invalidParams('expected a list of transactions');
  }
  if (values.length > mostTransactions) {
    throw EthRpcError.invalidParams(`at most ${mostTransactions} transactions can be signed at once`);
  }
  return values.map(transactionIn);
}

/** `longest` counts characters. */
export function bytesIn(value: unknown, longest: number): Uint8Array {
  if (typeof value === 'string' && value.length > longest) {
    throw EthRpcError.invalidParams('the base64 text is too long');
  }
  const isText = typeof value === 'string' && value !== '';
  try {
    if (isText) {
      return base64.decode(value);
    }
  } catch {
    // The same as no text.
  }
  throw EthRpcError.invalidParams('expected base64 text');
}
