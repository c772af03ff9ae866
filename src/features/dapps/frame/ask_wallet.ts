import { AppException, WalletClosedException } from '#/core/error/exceptions';
import { AppLogger } from '#/core/utils/logger';
import { WrongNetworkException } from '#/core/wallet/sync/wrong_network_exception';
import { EthRpcError } from './eth_rpc_error';
import type { ProviderCall } from './provider_bridge';

/** Each call into the wallet but a payment goes through here. What it throws reaches the page in words that pages know. */
export async function askWallet<Wallet, T>(
  { requireCurrent, wallet }: Pick<ProviderCall<Wallet>, 'requireCurrent' | 'wallet'>,
  ask: (wallet: Wallet) => Promise<T>,
  errorOf = walletErrorOf,
): Promise<T> {
  requireCurrent();
  let answer: T;
  try {
    answer = await ask(wallet);
  } catch (error) {
    requireCurrent();
    AppLogger.w(`A web app's request failed in the wallet: ${error}`);
    throw errorOf(error);
  }
  requireCurrent();
  return answer;
}

/** What a page reads of the wallet's own error. */
export function walletErrorOf(error: unknown): EthRpcError {
  if (error instanceof EthRpcError) {
    return error;
  }
  if (error instanceof WalletClosedException) {
    return EthRpcError.noWallet();
  }
  if (error instanceof WrongNetworkException) {
    // It names the user's own node, perhaps at their home, and any page can ask that one.
    return new EthRpcError(-32000, 'The wallet has no node of this network.');
  }
  return error instanceof AppException ? new EthRpcError(-32000, error.message) : EthRpcError.internal();
}
