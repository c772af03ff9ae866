import { NetworkException } from '#/core/error/exceptions';
import { walletErrorOf } from '../frame/ask_wallet';
import { EthRpcError } from '../frame/eth_rpc_error';

/** What a page reads of the wallet's own error. Which node somebody uses, perhaps at their home, is no page's business. */
export function solanaErrorOf(error: unknown): EthRpcError {
  return error instanceof NetworkException
    ? new EthRpcError(-32000, 'The Solana node did not answer.')
    : walletErrorOf(error);
}
