/*
 * Answers a page's request to watch a TRC-20 token by asking the token's contract through the
 * wallet. Type and address are checked first, so a malformed request never gets as far as the
 * wallet. The contract then supplies the names and decimals, and the page's symbol travels beside
 * them under its own name.
 */
import { isValidTronAddress } from '#/core/address/codecs/tron_address';
import { tronTokenAssetId } from '#/core/wallet/tron/tron_token_asset_id';
import { askWallet } from '../frame/ask_wallet';
import { EthRpcError } from '../frame/eth_rpc_error';
import type { EthRpcRequest } from '../frame/eth_rpc_request';
import { type SuggestedToken, suggestedTokenOf } from '../tokens/suggested_token_of';
import { watchedAssetIn } from '../tokens/watched_asset_in';
import type { TronCall } from './tron_dapp_wallet';

/** The token that a page suggests, as its contract describes it. Throws an `EthRpcError`. */
export async function readWatchedTrc20(request: EthRpcRequest, call: TronCall): Promise<SuggestedToken> {
  const { options, type } = watchedAssetIn(request);
  // Capitals don't matter, so "TRC20" passes as well.
  if (typeof type !== 'string' || type.toLowerCase() !== 'trc20') {
    throw EthRpcError.unsupported(`${request.method} type ${type}`);
  }
  const { address, symbol: pageSymbol } = options;
  const contract = typeof address === 'string' ? address.trim() : '';
  if (!isValidTronAddress(contract)) {
    throw EthRpcError.invalidParams('options.address is not a valid TRON address');
  }
  const { decimals, isToken, ...names } = await askWallet(call, (wallet) =>
    wallet.describeTokenContract(contract),
  );
  if (!isToken) {
    throw EthRpcError.invalidParams('options.address is not a contract');
  }
  // Compared with null because zero decimals are a valid answer.
  if (decimals === null) {
    throw EthRpcError.invalidParams('the contract does not answer decimals(); not a TRC-20');
  }
  return suggestedTokenOf({
    ...names,
    id: tronTokenAssetId(contract),
    chain: 'tron',
    contract,
    decimals,
    pageSymbol,
  });
}
