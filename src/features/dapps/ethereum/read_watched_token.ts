/*
 * Turns a page's suggestion to watch a token into one that rests on the contract's own answers.
 * The type and the address are checked first, so a bad request fails before the wallet is asked
 * anything.
 */
import { isValidEvmAddress } from '#/core/address/codecs/is_valid_evm_address';
import { toEip55Address } from '#/core/address/codecs/to_eip55_address';
import { erc20AssetId } from '#/core/wallet/evm/erc20_asset_id';
import { askWallet } from '../frame/ask_wallet';
import { EthRpcError } from '../frame/eth_rpc_error';
import type { EthRpcRequest } from '../frame/eth_rpc_request';
import { type SuggestedToken, suggestedTokenOf } from '../tokens/suggested_token_of';
import { watchedAssetIn } from '../tokens/watched_asset_in';
import type { EthCall } from './eth_dapp_wallet';
import { ethNodeErrorOf } from './eth_node_error_of';

/** The token that a page suggests, as its contract describes it. Throws an `EthRpcError`. */
export async function readWatchedToken(request: EthRpcRequest, call: EthCall): Promise<SuggestedToken> {
  const { options, type } = watchedAssetIn(request);
  if (type !== 'ERC20') {
    throw EthRpcError.unsupported(`${request.method} type ${type}`);
  }
  const { address } = options;
  if (typeof address !== 'string' || !isValidEvmAddress(address)) {
    throw EthRpcError.invalidParams('options.address is not a valid address');
  }
  // From here on this one spelling serves the question to the wallet, the asset id and the result.
  const contract = toEip55Address(address);
  const info = await askWallet(call, (wallet) => wallet.describeTokenContract(contract), ethNodeErrorOf);
  const { decimals, isToken, name, symbol } = info;
  // Comes before the check of decimals, so that an address without code gets its own message.
  if (!isToken) {
    throw EthRpcError.invalidParams('options.address has no contract code');
  }
  if (decimals === null) {
    throw EthRpcError.invalidParams('the contract does not answer decimals(); not an ERC-20');
  }
  // Decimals, name and symbol are the contract's. The page's symbol goes along separately and
  // replaces none of them.
  return suggestedTokenOf({
    id: erc20AssetId(contract),
    chain: 'ethereum',
    contract,
    decimals,
    name,
    symbol,
    pageSymbol: options.symbol,
  });
}
